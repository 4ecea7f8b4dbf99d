/*
 * Drives the rates middleware in a test store against a simulated price service, following each
 * dispatched action to the requests it causes and the rates it stores. `start` builds a store with
 * one account and a spied fetcher; a test dispatches, awaits `asked` for the paths requested
 * since, and reads `coins`. The simulator is shared by the whole file, while each `start` has its
 * own store and `PriceService`. The clock moves when a test moves it, so ages come out exact.
 */
import { startWorld, TOKENS } from '@orvel/simulator';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { updateStaleFiatRates } from '../actions/rates/currentRates.ts';
import { updateTxsFiatRates } from '../actions/rates/updateTxsFiatRates.ts';
import { changeNetworks, setLocalCurrency } from '../actions/wallet/walletSettingsActions.ts';
import { createFetchRates, PriceService } from '../services/PriceService.ts';
import type { NetworkSymbol } from '../tables/NETWORKS.ts';
import { createState } from '../testing/createState.ts';
import { type Answer, createTestStore, success } from '../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../testing/records.ts';
import { getTotalFiatBalance } from '../utils/account/getTotalFiatBalance.ts';

const BASE = '/dynamic/coingecko/api/v3';
const MINUTE = 60_000;
const world = await startWorld({ scene: 'empty', port: 0, servicesPort: 0 });
afterAll(() => world.stop());
beforeEach(() => {
  // Timeouts and `setImmediate` stay real: HTTP requests and `turn` need them to get on while the
  // clock stands still.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => void vi.useRealTimers());

const start = (symbol: NetworkSymbol, answers: Record<string, Answer> = {}) => {
  const fetchRates = vi.fn(createFetchRates(world.services.url + BASE, 0));
  const account = createAccount({ symbol });
  const state = createState({
    wallet: {
      accounts: [account],
      settings: { enabledNetworks: [symbol] },
      blockchain: { [symbol]: { connected: true } },
    },
  });
  const store = createTestStore(answers, { state, services: { prices: new PriceService(fetchRates) } });
  const turn = () => new Promise(setImmediate);
  return {
    ...store,
    account,
    coins: () => store.getState().wallet.fiat.coins,
    /** The paths asked for since the last call, once they are answered. */
    asked: async () => {
      // The first turn lets dispatched actions get as far as their requests, the last lets the
      // store take in the answers.
      await turn();
      await Promise.all(fetchRates.mock.results.map(({ value }) => value));
      await turn();
      // Cuts off parameters that the tests don't compare: `market_chart?vs_currency=usd&days=7`
      // ends at `usd`, while the date of a history request stays.
      const paths = fetchRates.mock.calls.map(([path]) => path.replace(/\?(tickers|contract).*|&days=7/, ''));
      fetchRates.mockClear();
      return paths;
    },
  };
};

test('rates are checked every two minutes and renewed after ten, those of last week hourly', async () => {
  const { dispatch, asked, coins } = start('xrp');
  const [current, lastWeek] = ['/coins/ripple', '/coins/ripple/market_chart?vs_currency=usd'];
  dispatch({ type: '@blockchain/connected', payload: 'XRP' });
  expect(await asked()).toEqual([current, lastWeek]);
  expect(coins()[0]?.lastWeek?.tickers[0]?.rates.usd).toBeGreaterThan(0);

  const later: Record<number, string[]> = {};
  // One minute per step, with the answers awaited in between, files each request under the minute
  // of its check. Sixty minutes in one go would run every check before an answer had renewed a
  // rate.
  for (let minute = 1; minute <= 60; minute++) {
    vi.advanceTimersByTime(MINUTE);
    const paths = await asked();
    if (paths.length) later[minute] = paths.sort();
  }
  // At minute 10 the rate of minute 0 is just ten minutes old and still good, so the check at
  // minute 12 is the first to renew it, and the count starts again from there.
  expect(later).toEqual({
    12: [current],
    24: [current],
    36: [current],
    48: [current],
    60: [current, lastWeek],
  });
  expect(coins()[0]?.current?.ts).toBe(Date.now());

  dispatch(setLocalCurrency('eur'));
  expect(await asked()).toEqual([lastWeek.replace('usd', 'eur')]);
}, 60_000);

test('the last rates stay while the service is down or answers junk', async () => {
  const { dispatch, coins } = start('xrp');
  await dispatch(updateStaleFiatRates());
  const known = coins();
  vi.advanceTimersByTime(11 * MINUTE);
  const set = { 'market_data.current_price': { usd: 'much', eur: -1, gbp: null } };
  for (const fault of ['error', 'reset', 'junk', 'wrong'] as const) {
    await world.services.fault({ path: BASE, fault, set });
    await dispatch(updateStaleFiatRates());
    // `toBe` compares identity: a failed update must leave the very same list in the state, not an
    // equal copy.
    expect(coins(), fault).toBe(known);
  }
  await dispatch(updateStaleFiatRates());
  expect(coins()[0]?.current?.ts).toBe(Date.now());
}, 60_000);

test('transactions of one UTC day share a request', async () => {
  const { dispatch, getState, account, asked } = start('xrp');
  // Seconds after midnight UTC on 5 March 2021 (month 2 is March): 0 and 86,399 are the first and
  // last second of that day, 86,400 the first of the next. Three transactions thus need two
  // requests.
  const transactions = [0, 86_399, 86_400].map((seconds) =>
    createTransaction({
      txid: `tx${seconds}`,
      blockHeight: 1 + seconds,
      blockTime: Date.UTC(2021, 2, 5) / 1000 + seconds,
    }),
  );
  dispatch({ type: '@transaction/add', account, transactions });
  expect(await asked()).toEqual([
    '/coins/ripple/history?date=5-3-2021',
    '/coins/ripple/history?date=6-3-2021',
  ]);
  const stored = getState().wallet.transactions.transactions[account.key]!;
  const [first, second, third] = transactions.map(
    ({ txid }) => stored.find((tx) => tx.txid === txid)?.rates?.usd,
  );
  expect(first).toBe(second);
  expect(third).toBeGreaterThan(0);
  expect(third).not.toBe(first);
  await dispatch(updateTxsFiatRates(account, transactions));
  expect(await asked()).toEqual([]);
});

test('a token named like its coin keeps its own rates, which go with the network', async () => {
  // The coin's rates come from these answers, so a request to the price service can only be for
  // the token.
  const { dispatch, account, asked, coins } = start('eth', {
    blockchainGetCurrentFiatRates: () => success({ ts: Date.now() / 1000, rates: { usd: 2000 } }),
    blockchainGetFiatRatesForTimestamps: () => success({ tickers: [{ ts: 1, rates: { usd: 1900 } }] }),
  });
  const tokens = [
    {
      type: 'ERC20',
      symbol: 'eth',
      name: 'Ether',
      address: TOKENS.DAI.contract,
      balance: '10',
      decimals: 18,
    },
  ];
  dispatch({ type: '@account/update', payload: { ...account, tokens } });
  await asked();
  dispatch({ type: '@blockchain/connected', payload: 'ETH' });
  expect(await asked()).toEqual([]);
  const [token, coin] = coins();
  expect(token?.current?.rates.usd).toBeCloseTo(1, 1);
  expect(token?.lastWeek).toBeUndefined();
  expect(coin).toMatchObject({
    current: { rates: { usd: 2000 } },
    lastWeek: { tickers: [{ rates: { usd: 1900 } }] },
  });
  dispatch(changeNetworks(['btc']));
  expect(coins()).toEqual([]);
});

test('a token whose first request failed is asked for at the next check, one without a price after a day', async () => {
  const { dispatch, account, asked, coins } = start('eth');
  dispatch({ type: '@blockchain/connected', payload: 'ETH' });
  await asked();
  const common = { type: 'ERC20', balance: '1', decimals: 18 };
  const tokens = [
    { ...common, symbol: 'dai', address: TOKENS.DAI.contract },
    { ...common, symbol: 'spam', address: `0x${'7'.repeat(40)}` },
  ];
  await world.services.fault({ path: BASE, fault: 'error', times: 2 });
  dispatch({ type: '@account/update', payload: { ...account, tokens } });
  await asked();
  expect(coins()).toHaveLength(1);

  const checks: number[] = [];
  for (const minutes of [2, 2, 10, 1440]) {
    // Jumping the clock fires no interval; the two minutes advanced after it fire one check. So
    // 1440 minutes pass with a single check instead of 720.
    vi.setSystemTime(Date.now() + (minutes - 2) * MINUTE);
    vi.advanceTimersByTime(2 * MINUTE);
    checks.push((await asked()).filter((path) => path.includes('token_price')).length);
  }
  // First both are retried, then both are left alone. At the third check the rate of `dai` is
  // twelve minutes old and renewed, while `spam`, which has no price, waits until its last request
  // is over a day old.
  expect(checks).toEqual([2, 0, 1, 2]);
  expect(coins().find(({ symbol }) => symbol === 'dai')?.current?.rates.usd).toBeCloseTo(1, 1);
}, 60_000);

test('a rate of the future, which a wrong clock has left, is renewed', async () => {
  const { dispatch, coins } = start('xrp');
  vi.advanceTimersByTime(24 * 60 * MINUTE);
  await dispatch(updateStaleFiatRates());
  // The stored rate now lies a day ahead: its age is negative, and a plain test for more than ten
  // minutes would keep it.
  vi.setSystemTime(Date.now() - 24 * 60 * MINUTE);
  await dispatch(updateStaleFiatRates());
  expect(coins()[0]?.current?.ts).toBe(Date.now());
});

test('pushed rates outlast a late answer, and test coins are worth nothing', async () => {
  const { dispatch, coins } = start('btc', {
    blockchainGetCurrentFiatRates: () => success({ ts: 1, rates: { usd: 1 } }),
  });
  // Not awaited, so the pushed rate of 2 is in the state before the answer of 1 arrives.
  const late = dispatch(updateStaleFiatRates());
  for (const shortcut of ['BTC', 'TEST'])
    dispatch({ type: 'fiat-rates-update', payload: { coin: { shortcut }, rates: { usd: 2 } } } as never);
  await late;
  expect(coins()).toMatchObject([{ symbol: 'btc', current: { rates: { usd: 2 } } }]);
  const account = createAccount({ symbol: 'test', formattedBalance: '5' });
  // Even with a rate of 2 at hand, 5 test coins count as 0 and not as 10.
  expect(getTotalFiatBalance([account], 'usd', [{ ...coins()[0], symbol: 'test' }]).total?.toFixed()).toBe(
    '0',
  );
});
