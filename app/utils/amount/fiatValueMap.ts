import { BigNumber } from 'bignumber.js';
import type { FiatRates } from '../../state/wallet/FiatState.ts';
import { toFiatCurrency } from './fiatCurrency.ts';

/** Decimal texts by currency code. */
export type FiatValueMap = Record<string, string>;

/** What an amount is worth in every currency, with two decimals. */
export const calcFiatValueMap = (amount: string, rates: FiatRates = {}): FiatValueMap =>
  Object.fromEntries(
    Object.keys(rates).map((currency) => [currency, toFiatCurrency(amount, currency, rates) ?? '0']),
  );

export const sumFiatValueMap = (a: FiatValueMap, b: FiatValueMap): FiatValueMap => {
  const sum = { ...a };
  for (const [currency, value] of Object.entries(b)) {
    sum[currency] = new BigNumber(sum[currency] ?? '0').plus(value).toFixed();
  }
  return sum;
};
