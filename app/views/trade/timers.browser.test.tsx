/*
 * Checks when the trade views call the provider, with faked time and a stubbed request that
 * records the second and the path of each call. `start` has to run before rendering, so that the
 * effects set their timers on the fake clock; `pass` then moves that clock on, and the recorded
 * seconds are compared with the expected schedule.
 */
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { getAccountParams } from '../../utils/trade/tradeAssets.ts';
import { AccountTransactions } from './frame/AccountTransactions.tsx';
import { useOffers } from './offers/useOffers.ts';

const account = createAccount();
const request = { wantCrypto: false, fiatCurrency: 'EUR', fiatStringAmount: '20', receiveCurrency: 'BTC' };

const start = (answer: (count: number) => unknown) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  const partner = new SwapryAPI();
  const begin = Date.now();
  const asked: [second: number, path: string][] = [];
  // `push` returns the new length, so `answer` receives the number of the call, counted from 1.
  vi.spyOn(partner, 'request').mockImplementation(async (path) =>
    answer(asked.push([(Date.now() - begin) / 1000, path])),
  );
  return { asked, services: { partner } };
};

const pass = async (seconds: number) => {
  // React warns about `act` in an environment that doesn't set this flag; `afterEach` removes it
  // again.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  // Steps of one second let React apply its updates and start new timers before the clock moves
  // on. One big jump would pass over timers that are set only after a render.
  for (let second = 0; second < seconds; second++) await act(() => vi.advanceTimersByTimeAsync(1000));
};

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const Offers = () => {
  const { lists, timer } = useOffers('buy', { account, request });
  return `${lists?.[0]?.length} offers, ${timer.isLoading ? 'loading' : 'at rest'}`;
};

test('quotes refresh 30 s after each answer, 40 times', async () => {
  // Each answer takes 5 s, so a cycle lasts 30 + 5 = 35 s and the requests go out at 30, 65, 100
  // and so on.
  const { asked, services } = start(() => new Promise((resolve) => setTimeout(resolve, 5000, [{}])));
  await renderScreen(<Offers />, {}, { services });
  // Five cycles more than the limit, so a 41st request, due at 1430 s, would be seen.
  await pass(45 * 35);
  expect(asked.map(([second]) => second)).toEqual(Array.from({ length: 40 }, (_, index) => 30 + index * 35));
});

test('an empty answer keeps the offers and ends the refreshing', async () => {
  const { asked, services } = start((count) => (count === 1 ? [{}, {}] : []));
  const { container } = await renderScreen(<Offers />, {}, { services });
  // Answers come at once here, so the requests fall at 30 and 60 s; refreshing that went on would
  // add more at 90 and 120 s.
  await pass(150);
  expect(asked).toHaveLength(2);
  expect(container.textContent).toBe('2 offers, at rest');
});

const showTrades = (services: ReturnType<typeof start>['services']) => {
  const owner = { ...getAccountParams(account), descriptor: account.descriptor };
  // Three trades that differ in status; the requests expected below show that only one of them is
  // watched. The missing status gives the key "undefined", which still differs from the other two.
  const trades = ['SUBMITTED', 'BLOCKED', undefined].map(
    (status): CoinmarketTrade => ({
      tradeType: 'buy',
      key: `${status}`,
      date: '2021-03-01',
      data: { status },
      account: owner,
    }),
  );
  const wallet = { selectedAccount: { status: 'loaded', account } as const, coinmarket: { trades } };
  return renderScreen(<AccountTransactions account={account} />, { wallet }, { services });
};

test('an open trade is asked about every 30 s; its final status is saved once, and then there is silence', async () => {
  const { asked, services } = start((count) => ({ status: count < 3 ? 'SUBMITTED' : 'SUCCESS' }));
  const { store } = await showTrades(services);
  await pass(60);
  // Taken after the third answer, the first to say SUCCESS. Comparing it with `toBe` later shows
  // that the list wasn't even replaced by an equal copy.
  const saved = store.getState().wallet.coinmarket.trades;
  await pass(120);
  expect(asked).toEqual([0, 1, 2].map((counter) => [counter * 30, `/api/buy/watch/${counter}`]));
  expect(saved.at(-1)?.data.status).toBe('SUCCESS');
  expect(store.getState().wallet.coinmarket.trades).toBe(saved);
});

test("a purchase is asked about when the user comes back from the provider's page", async () => {
  const { asked, services } = start(() => ({ status: 'SUBMITTED' }));
  await showTrades(services);
  await pass(5);
  // Brings the next request forward to second 5, when the interval alone would wait until 30.
  window.dispatchEvent(new Event('focus'));
  await pass(1);
  expect(asked.map(([second]) => second)).toEqual([0, 5]);
});
