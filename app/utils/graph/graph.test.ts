/*
 * Checks the graph helpers, from merged histories to the limits of the axes, once against a
 * started wallet and otherwise on small numbers made by hand. Days and months begin at local
 * midnight, so the tests that build dates stub the TZ variable first, and the hook after each test
 * takes the stub back. The table of axis limits depends on no zone.
 */
import { BigNumber } from 'bignumber.js';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startWallet } from '../../testing/startWallet.ts';
import { aggregateBalanceHistory } from './aggregateBalanceHistory.ts';
import { fillGraphGaps } from './fillGraphGaps.ts';
import { getGraphYDomain } from './graphDomains.ts';
import { getCustomRange, getPresetRange } from './graphRanges.ts';

/** On both sides of the zone that servers and CI machines have. */
const TIME_ZONES = ['Asia/Kolkata', 'America/New_York'];
afterEach(() => void vi.unstubAllEnvs());

/**
 * Seconds at local midnight, with January as 1. The result depends on the zone in force, so call
 * it after TZ is stubbed.
 */
const at = (month: number, day = 1) => new Date(2021, month - 1, day).getTime() / 1000;

test("an account's graph ends at its confirmed balance, and the wallet's bars are the accounts' sums", async () => {
  vi.stubEnv('TZ', TIME_ZONES[1]);
  const wallet = await startWallet({ scene: 'usual', networks: ['btc', 'eth'] });
  onTestFinished(wallet.stop);
  await wallet.discover();
  // Sums taken before every account has a loaded history would lack some of them.
  await wallet.until(
    ({ wallet: { graph, accounts } }) =>
      graph.data.filter(({ isLoading }) => !isLoading).length === accounts.length,
  );
  const { graph, accounts } = wallet.getState().wallet;

  const graphs = accounts.map(({ descriptor, balance, symbol }) => {
    const history = graph.data.filter(({ account }) => account.descriptor === descriptor);
    const points = aggregateBalanceHistory(history, 'month', 'account');
    // The graph counts in whole coins and the account in the smallest unit, so the point moves by
    // 18 or 8 places: 1.5 btc becomes 150000000.
    const end = new BigNumber(points.at(-1)?.balance ?? 0).shiftedBy(symbol === 'eth' ? 18 : 8);
    expect(end.toFixed(), descriptor).toBe(balance);
    return points;
  });
  const bars = aggregateBalanceHistory(graph.data, 'month', 'dashboard');
  expect(bars.length).toBeGreaterThan(10);
  for (const bar of bars) {
    // An account need not have an entry in each month, so the sum takes those found at the bar's
    // time.
    const parts = graphs.flat().filter(({ time }) => time === bar.time);
    for (const side of ['receivedFiat', 'sentFiat'] as const)
      expect(bar[side].usd).toBe(BigNumber.sum(...parts.map((part) => part[side].usd!)).toFixed());
  }
}, 120_000);

test.each(TIME_ZONES)(
  'days merge into months, and months without any keep the balance before them: %s',
  (zone) => {
    vi.stubEnv('TZ', zone);
    // The two days of March fall into one month: received is 0.1 × 2 + 0.2 × 4 = 1 in usd, and
    // sent is 1 × 4 = 4. The day in May has no rates.
    const data = [
      { time: at(3, 3), txs: 1, received: '0.1', sent: '0', balance: '1.1', rates: { usd: 2 } },
      { time: at(3, 20), txs: 2, received: '0.2', sent: '1', balance: '0.3', rates: { usd: 4 } },
      { time: at(5, 9), txs: 1, received: '2', sent: '0', balance: '2.3' },
    ];
    const points = aggregateBalanceHistory([{ data }], 'month', 'account');
    expect(points[0]).toMatchObject({
      time: at(3),
      txs: 3,
      received: '0.3',
      sent: '1',
      receivedFiat: { usd: '1' },
      sentFiat: { usd: '4' },
    });
    // February lies before the first point, so its balance is worked back from March: 0.3 + 1 sent
    // − 0.3 received = 1. April repeats March, and June repeats May.
    const ticks = [2, 3, 4, 5, 6].map((month) => at(month));
    expect(fillGraphGaps(ticks, points).map(({ balance }) => balance)).toEqual([
      '1',
      '0.3',
      '0.3',
      '2.3',
      '2.3',
    ]);
    expect(fillGraphGaps([at(1)], [], '7')).toMatchObject([{ balance: '7', txs: 0 }]);
  },
);

// The third row is a series without a positive value, whose smallest is Infinity; with no balance
// given either, the top is 10 × 10 = 100.
test.each([
  ['crypto', 'log', [0.00012, 1], [0.00001, 10]],
  ['crypto', 'log', [0.1234567890123456, 1], [1e-8, 10]],
  ['crypto', 'log', [Number.POSITIVE_INFINITY, 0], [1e-8, 100]],
  ['fiat', 'log', [5, 50], [0.01, 500]],
  ['fiat', 'linear', [5, 50], [0, 60]],
] as const)('the %s axis on the %s scale for %j is %j', (kind, view, minMax, domain) => {
  expect(getGraphYDomain(kind, view, [...minMax])).toEqual(domain);
});

test.each(TIME_ZONES)('a range covers whole days, and is grouped by months when it is long: %s', (zone) => {
  vi.stubEnv('TZ', zone);
  // At one minute past midnight a range counted in hours would start late on its first day; the
  // start goes back to midnight of January 2.
  expect(getPresetRange('week', new Date(2021, 0, 9, 0, 1))).toMatchObject({
    startDate: new Date(2021, 0, 2),
    endDate: new Date(2021, 0, 9, 23, 59, 59, 999),
  });
  expect(getCustomRange(new Date(2021, 0, 1), new Date(2021, 0, 20)).groupBy).toBe('day');
  expect(getCustomRange(new Date(2021, 0, 1), new Date(2021, 3, 1)).groupBy).toBe('month');
});
