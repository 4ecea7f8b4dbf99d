/*
 * Checks the parameter rules, the match of path and coin, and the firmware ranges. The parameter
 * tests and the first range test need no loaded data. The last group loads the carried data once
 * and then looks up real coins and rules in it.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { CoinInfo, ConnectSettings, DataManager } from '../data/index.ts';
import {
  getFirmwareRange,
  type ParamSchemaEntry,
  validateCoinPath,
  validateParams,
} from './validateParams.ts';

/**
 * Matches the code as well as the exact message, so an error of another kind does not pass.
 */
const invalid = (message: string) => expect.objectContaining({ code: 'Method_InvalidParameter', message });

describe('validateParams', () => {
  const type = (kind: string) => `Parameter "x" has invalid type. "${kind}" expected.`;
  const amount = (text: string) =>
    `Parameter "x" has invalid value "${text}". Integer representation expected.`;
  // A case with a message must throw it; one without must pass. Amounts have no upper bound but a
  // single accepted spelling, so "007", "+5" and "-0" are refused. `null` passes as "object"
  // because `typeof null` is "object", yet fails as "string", since only undefined counts as
  // absent.
  const cases: [value: unknown, rule: Omit<ParamSchemaEntry, 'name'>, message?: string][] = [
    [[1], { type: 'array' }],
    [[], { type: 'array', allowEmpty: true }],
    [[], { type: 'array' }, 'Parameter "x" is empty.'],
    ['1', { type: 'array' }, type('array')],
    ...['100', '0', '-7', '123456789012345678901234567890'].map((text): [string, { type: 'amount' }] => [
      text,
      { type: 'amount' },
    ]),
    ...['1.5', '1e3', '007', '+5', '-0', '', ' 1'].map((text): [string, { type: 'amount' }, string] => [
      text,
      { type: 'amount' },
      amount(text),
    ]),
    [100, { type: 'amount' }, type('string')],
    [new Uint8Array(1), { type: 'array-buffer' }],
    [new ArrayBuffer(1), { type: 'array-buffer' }],
    ['00', { type: 'array-buffer' }, type('ArrayBuffer')],
    [null, { type: 'object' }],
    [null, { type: 'string' }, type('string')],
    [undefined, { type: 'string' }],
    [undefined, { type: 'string', obligatory: true }, 'Parameter "x" is missing.'],
  ];
  test.each(cases)('%j under %j', (x, rule, message) => {
    const check = () => validateParams({ x }, [{ name: 'x', ...rule }]);
    if (message) expect(check).toThrow(invalid(message));
    else check();
  });

  test('only an obligatory field has to be there', () => {
    validateParams({}, [{ name: 'x', type: 'string' }]);
    // Every plain object inherits `toString`, so this passes only if the check looks at the
    // object's own fields.
    const rules: ParamSchemaEntry[] = [{ name: 'toString', type: 'string', obligatory: true }];
    expect(() => validateParams({}, rules)).toThrow(invalid('Parameter "toString" is missing.'));
  });
});

/**
 * The bounds that each range test starts from, by hardware model; "0" as `max` sets no upper
 * bound.
 */
const DEFAULT = { 1: { min: '1.0.0', max: '0' }, 2: { min: '2.0.0', max: '0' } };

// Runs before the load in the group below. Support that is not a version text turns the first
// model's minimum into "0", not available, while "2.1.0" raises the second's from "2.0.0".
test('without a configuration only the coin narrows the firmware range', () => {
  const coin = { type: 'misc', shortcut: 'X', slip44: 1, support: { brenik1: false, brenik2: '2.1.0' } };
  expect(getFirmwareRange('x', coin, DEFAULT)).toEqual({
    1: { min: '0', max: '0' },
    2: { min: '2.1.0', max: '0' },
  });
});

describe('with the carried data', () => {
  const coin = (name: string) => CoinInfo.getCoinInfo(name);

  // The hook returns the result of the load, so Vitest waits for its promise before the tests look
  // up coins.
  beforeAll(() => DataManager.load(ConnectSettings.parse({ popup: false })));

  // The second element is compared without bit 31: Bitcoin's coin number is 0, so a hardened 1 is
  // refused. Without a coin any path passes.
  test('a path belongs to its coin', () => {
    const hardened = 0x80000000;
    validateCoinPath(coin('btc'), [hardened + 44, hardened, hardened]);
    validateCoinPath(undefined, [hardened + 44, hardened + 1]);
    expect(() => validateCoinPath(coin('btc'), [hardened + 44, hardened + 1, hardened])).toThrow(
      invalid('Parameters "path" and "coin" do not match.'),
    );
  });

  // The last two columns are the minimums for models 1 and 2. For "xrp" the "0" says that model 1
  // cannot do it, and "getFeatures" keeps the defaults. "taproot" gets the same answer with and
  // without a coin.
  test.each([
    ['getAccountInfo', 'xrp', '0', '2.1.0'],
    ['ethereumGetAddress', 'eth', '1.8.0', '2.1.0'],
    ['signMessage', 'btc', '1.5.2', '2.0.5'],
    ['taproot', 'btc', '1.10.4', '2.4.3'],
    ['taproot', undefined, '1.10.4', '2.4.3'],
    ['getFeatures', undefined, '1.0.0', '2.0.0'],
  ])('%s for %s needs firmware %s or %s', (name, shortcut, k1, k2) => {
    const range = getFirmwareRange(name, shortcut ? coin(shortcut) : undefined, DEFAULT);
    expect([range[1].min, range[2].min]).toEqual([k1, k2]);
    // All cases share DEFAULT, so a function that wrote into its argument would carry one case's
    // minimums into the next.
    expect(DEFAULT[1].min).toBe('1.0.0');
  });
});
