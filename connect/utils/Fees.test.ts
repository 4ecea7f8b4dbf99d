/*
 * Checks the levels that `Fees` makes of a coin's defaults and a backend's estimates. The coins
 * come from coins.json, which has to be parsed before a test looks one up, so the limits and
 * default fees expected here depend on that file. For bitcoin-like coins a function from block
 * target to fee plays the backend, and `load` reduces the outcome to pairs of fee and blocks.
 * Other coins get a single estimate.
 */
import { readFileSync } from 'node:fs';
import { beforeAll, describe, expect, it } from 'vitest';
import * as CoinInfo from '../data/CoinInfo.ts';
import { Fees } from './Fees.ts';

beforeAll(() =>
  CoinInfo.parseCoinsJson(
    JSON.parse(readFileSync(`${import.meta.dirname}/../public/data/coins.json`, 'utf8')),
  ),
);

/** A backend that estimates per byte, and remembers the targets that it was asked for. */
const estimator = (estimate: (target: number) => number | string) => {
  const asked: number[] = [];
  return {
    asked,
    estimateFee: async ({ blocks }: { blocks: number[] }) => {
      asked.push(...blocks);
      // `Fees` expects estimates per 1,000 bytes and divides them again, so the tests can write
      // fees per byte. A text like "x" becomes "NaN", which counts as no estimate.
      return blocks.map((target) => ({ feePerUnit: String(Number(estimate(target)) * 1000) }));
    },
  };
};

const load = async (coin: string, estimate: (target: number) => number | string) => {
  const fees = new Fees(CoinInfo.getCoinInfo(coin)!);
  const backend = estimator(estimate);
  const levels = await fees.load(backend);
  return { fees, asked: backend.asked, levels: levels.map(({ feePerUnit, blocks }) => [feePerUnit, blocks]) };
};

const BITCOIN_DEFAULTS = [
  ['200', 1],
  ['140', 6],
  ['70', 36],
  ['10', 144],
];

describe('bitcoin-like coins', () => {
  // The blocks of a level become the first target that has its fee: in the first case the level
  // for 36 blocks costs 5, which starts at 7. In the second, nothing is known after 30, so the
  // levels for 36 and 144 take the last fee, 4, which starts at 20. In the third, target 6 has no
  // estimate and takes the one of 7.
  it.each<[string, string, (target: number) => number | string, unknown[][]]>([
    [
      'equal estimates count from their first target',
      'btc',
      (n) => (n <= 6 ? 20 : n <= 36 ? 5 : 1),
      [
        ['20', 1],
        ['20', 1],
        ['5', 7],
        ['1', 42],
      ],
    ],
    [
      'the last estimate covers what comes after it',
      'btc',
      (n) => (n < 20 ? 9 : n <= 30 ? 4 : -1),
      [
        ['9', 1],
        ['9', 1],
        ['4', 20],
        ['4', 20],
      ],
    ],
    [
      'a gap takes the next estimate',
      'btc',
      (n) => (n === 6 ? 'x' : n <= 6 ? 9 : n <= 10 ? 7 : 3),
      [
        ['9', 1],
        ['7', 7],
        ['3', 11],
        ['3', 11],
      ],
    ],
    ['a single level takes the last change', 'ltc', (n) => (n < 3 ? 5 : 3), [['3', 3]]],
    [
      'a coin without targets has one estimate',
      'firo',
      () => 7,
      [
        ['7', -1],
        ['7', -1],
        ['7', -1],
        ['7', -1],
      ],
    ],
    [
      'rounds to whole units, halves up, and never to a fee of nothing',
      'btc',
      (n) => (n === 1 ? 1.5 : n <= 6 ? 1.499 : 0.4),
      [
        ['2', 1],
        ['1', 2],
        ['1', 2],
        ['1', 2],
      ],
    ],
    ['the cheapest network costs one unit', 'btc', () => 0.141, Array(4).fill(['1', 1])],
    ['an estimate stays below the maximum', 'btc', () => 900_000, Array(4).fill(['2000', 1])],
    ['an estimate stays above the minimum', 'nmc', () => 3, [['100', 1]]],
    ['a default stays above the minimum', 'nmc', () => 0, [['100', -1]]],
    ['no estimates leave the defaults', 'btc', () => 0, BITCOIN_DEFAULTS],
  ])('%s', async (_, coin, estimate, expected) => {
    expect((await load(coin, estimate)).levels).toEqual(expected);
  });

  it('asks once for all targets between the levels', async () => {
    // Targets 1 to 36 one by one, then 42 to 144 in steps of 6: 36 + 18 = 54.
    expect((await load('btc', () => 1)).asked).toHaveLength(54);
    expect((await load('btc', () => 1)).asked.slice(34, 38)).toEqual([35, 36, 42, 48]);
    // The gaps between this coin's targets 1, 15, 30 and 60 are at most 30, so the step stays 1.
    expect((await load('dgb', () => 1)).asked).toHaveLength(60);
    expect((await load('firo', () => 1)).asked).toEqual([-1]);
  });

  it('keeps its defaults when the backend fails', async () => {
    const fees = new Fees(CoinInfo.getCoinInfo('btc')!);
    const levels = await fees.load({ estimateFee: () => Promise.reject(new Error('gone')) });
    expect(levels.map(({ feePerUnit, blocks }) => [feePerUnit, blocks])).toEqual(BITCOIN_DEFAULTS);
  });

  it('uses the estimates that came when some are missing', async () => {
    const fees = new Fees(CoinInfo.getCoinInfo('btc')!);
    // Only targets 1 and 2 get a fee. The later levels lie beyond them and take the last one, 20,
    // which starts at 2.
    const levels = await fees.load({
      estimateFee: async () => [{ feePerUnit: '30000' }, { feePerUnit: '20000' }],
    });
    expect(levels.map(({ feePerUnit, blocks }) => [feePerUnit, blocks])).toEqual([
      ['30', 1],
      ['20', 2],
      ['20', 2],
      ['20', 2],
    ]);
  });

  it('expects a custom fee where the estimates have it', async () => {
    // The fees 30, 20 and 15 start at the targets 1, 2 and 3. A custom fee gets the soonest target
    // whose estimate it covers: 20.5 covers the 20 of target 2, while 1 covers none and gives -1.
    const { fees } = await load('btc', (n) => [30, 20, 15][n - 1] ?? 15);
    const expected = { 15: 3, 100: 1, 1: -1, '20.5': 2 };
    for (const [feePerUnit, blocks] of Object.entries(expected)) {
      fees.updateCustomFee(feePerUnit);
      // A new custom level replaces the previous one, so there are four defaults and one custom
      // level after each round.
      expect(fees.levels).toHaveLength(5);
      expect(fees.levels.at(-1)).toEqual({ label: 'custom', feePerUnit, blocks });
    }
  });
});

describe('other coins', () => {
  // An xrp estimate of 5 is raised to the minimum, and "none" leaves the default of 12. Estimates
  // for eth are in wei and have only an upper limit, so 50000000, which is 0.05 GWEI, stays as it
  // is.
  it.each([
    ['xrp', '12', '12'],
    ['xrp', '5', '10'],
    ['xrp', '20000', '10000'],
    ['xrp', 'none', '12'],
    // At most 10,000 GWEI.
    ['eth', '32000000000', '32000000000'],
    ['eth', '50000000', '50000000'],
    ['eth', '20000000000000', '10000000000000'],
  ])('%s: an estimate of %s becomes %s', async (coin, feePerUnit, expected) => {
    const fees = new Fees(CoinInfo.getCoinInfo(coin)!);
    const [level] = await fees.load({ estimateFee: async () => [{ feePerUnit, feeLimit: '21001' }] });
    expect(level).toMatchObject({ label: 'normal', blocks: -1, feePerUnit: expected });
  });
});
