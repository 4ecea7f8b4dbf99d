/*
 * Tests what a user gets to see of prices, signs, coin buttons and message banners, in a real
 * browser. The price and ticker tests share one wallet state with invented rates, while the coin
 * and banner tests bring their own. Each renders a component with that state and checks its text,
 * its roles or whether it can be used.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { lockDevice } from '../../actions/orvel/orvelActions.ts';
import type { Message } from '../../state/MessageSystemState.ts';
import { COIN_NETWORKS } from '../../tables/NETWORKS.ts';
import { createDevice } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { CoinsList } from '../settings/CoinsList.tsx';
import { FiatValue } from './FiatValue.tsx';
import { MessageSystemBanner } from './MessageSystemBanner.tsx';
import { Sign } from './Sign.tsx';
import { Ticker } from './Ticker.tsx';

/**
 * Rates of a coin or, when an address is given, of a token on `eth`. The current price is 185
 * seconds old, which makes 3 whole minutes in the ticker's tooltip.
 */
const withRates = (symbol: string, usd: number, weekAgo: number, tokenAddress?: string) => ({
  symbol,
  tokenAddress,
  mainNetworkSymbol: tokenAddress && 'eth',
  current: { symbol, ts: Date.now() - 185_000, rates: { usd } },
  lastWeek: { symbol, ts: 1, tickers: [{ ts: 1, rates: { usd: weekAgo } }] },
});
/**
 * The coin fell from 60,000 to 50,000, so its arrow points down. The token is stored as `DAI` and
 * `0xAB` but asked for in lower case, so the lookup must ignore case.
 */
const wallet = { fiat: { coins: [withRates('btc', 50_000, 60_000), withRates('DAI', 1, 1, '0xAB')] } };

// Half a coin at 50,000 makes $25,000.00. In the case with a function as child, 100 × 0.012345 =
// 1.2345 is written as $1.23, while the rate itself keeps $0.0123.
test.each([
  [<FiatValue key="" amount="0.5" symbol="btc" showApproximationIndicator />, '≈ $25,000.00'],
  [<FiatValue key="" amount="3" symbol="dai" tokenAddress="0xab" />, '$3.00'],
  [<FiatValue key="" amount="3" symbol="dai" tokenAddress="0xab" mainNetworkSymbol="etc" />, ''],
  // A token that only calls itself like a coin has no share in its price.
  [<FiatValue key="" amount="3" symbol="btc" tokenAddress="0xcd" />, ''],
  [<FiatValue key="" amount="2" symbol="btc" useCustomSource source={{ usd: 10 }} />, '$20.00'],
  [<FiatValue key="" amount="2" symbol="btc" useCustomSource />, ''],
  // A small price keeps its digits; what it makes is written in cents.
  [
    <FiatValue key="" amount="100" symbol="dgb" useCustomSource source={{ usd: 0.012345 }}>
      {({ value, rate }) => (
        <>
          {value} at {rate}
        </>
      )}
    </FiatValue>,
    '$1.23 at $0.0123',
  ],
  [<Sign key="" value="0" />, '+'],
  [<Sign key="" value="-0.1" />, '–'],
  [<Sign key="" value="neg" showMinusSign={false} />, ''],
])('value %# reads as it should', async (element, text) => {
  const { container } = await renderScreen(element, { wallet });
  expect(container.textContent).toBe(text);
});

test("a ticker shows the week's direction and the age of the price", async () => {
  await renderScreen(<Ticker symbol="btc" tooltipPos="bottom" />, { wallet });
  await expect.element(page.getByTestId('@ticker/down')).toBeVisible();
  // The price is what the tooltip hangs on, so the pointer has to go there.
  await page.getByText('$50,000.00').hover();
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Price: Updated 3 minutes ago');
});

test("coins can't be chosen when the device lacks them or is busy", async () => {
  const onToggle = vi.fn();
  const { store, picture } = await renderScreen(
    <CoinsList networks={COIN_NETWORKS} selectedNetworks={['btc']} onToggleFn={onToggle} />,
    { orvel: { device: createDevice({ unavailableCapabilities: { ltc: 'update-required' } }) } },
  );
  // Finds the one selected coin. The locator is looked up anew at each use, so it can be checked
  // again after the device is locked.
  const bitcoin = page.getByRole('button', { pressed: true });
  await bitcoin.click();
  // Clicking a selected coin asks to switch it off, hence `false`. The selection is a fixed prop
  // here, so the button stays pressed.
  expect(onToggle).toHaveBeenCalledWith('btc', false);
  // The device reports `update-required` for `ltc`, which is enough to block it.
  await expect.element(page.getByRole('button', { name: 'Litecoin' })).toBeDisabled();
  await picture('coins');
  // A locked device blocks even a coin that it supports.
  store.dispatch(lockDevice(true));
  await expect.element(bitcoin).toBeDisabled();
});

test('a dismissed banner gives way to the next by priority, in English where it has no other text', async () => {
  // The English text equals the id, so the banner on show can be told by its text.
  const create = (id: string, priority: number, cs?: string) => ({
    conditions: [],
    message: {
      id,
      priority,
      category: 'banner',
      variant: 'info',
      dismissible: true,
      content: { en: id, cs },
    } as Message,
  });
  // `invalid` has the highest priority, 9, but isn't among the valid messages, so it must not show
  // up.
  await renderScreen(<MessageSystemBanner />, {
    orvel: { settings: { language: 'cs' } },
    messageSystem: {
      config: {
        actions: [create('early', 5), create('late', 5, 'pozdní'), create('low', 1), create('invalid', 9)],
      },
      validMessages: { banner: ['early', 'late', 'low'] },
    },
  });
  // `early` and `late` tie at 5, and the later one in the list wins.
  await expect.element(page.getByRole('status')).toHaveTextContent('pozdní');
  await page.getByTestId('@message-system/late/dismiss').click();
  // Priority 5 goes before the 1 of `low`. This message has no Czech text, so the English one is
  // used.
  await expect.element(page.getByRole('status')).toHaveTextContent('early');
});
