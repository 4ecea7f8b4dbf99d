/*
 * Checks in a real browser how amounts read in two languages, including one without an amount.
 */
import { IntlProvider, type Locale } from '@orvel/content';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import type { TradeAmount } from '../../../utils/trade/tradeAmounts.ts';
import { FormattedTradeAmount } from './FormattedTradeAmount.tsx';

const sum = { amount: '12500.50', currency: 'EUR', isFiat: true };

// Fiat keeps its given decimals: '12500.50' has two, '250' none. A coin's '0.5' is filled up to
// six, and a missing amount leaves the currency without a leading space.
test.each<[Locale, TradeAmount, string]>([
  ['en', sum, '12,500.50 EUR'],
  ['es', sum, '12.500,50 EUR'],
  ['en', { ...sum, amount: '250' }, '250 EUR'],
  ['en', { ...sum, amount: undefined }, 'EUR'],
  ['en', { amount: '0.5', currency: 'BTC' }, '0.500000 BTC'],
])('in %s, %o reads %s', async (language, amount, text) => {
  const { container } = await render(
    <IntlProvider language={language}>
      <FormattedTradeAmount {...amount} />
    </IntlProvider>,
  );
  expect(container.textContent).toBe(text);
});
