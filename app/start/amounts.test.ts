/*
 * Checks that amounts convert both ways without loss, even at 9007199254740993 units, one more
 * than 2^53, where a plain number would round, and that unpayable texts give undefined.
 */
import { expect, test } from 'vitest';
import { formatAmount, parseAmount } from './amounts.ts';

test.each([
  ['0.00000001', '1'],
  ['0.1', '10000000'],
  ['20999999.97690001', '2099999997690001'],
  ['90071992.54740993', '9007199254740993'],
])('%s and %s are the same amount', (coins, units) => {
  expect(parseAmount(coins)).toBe(units);
  expect(formatAmount(units)).toBe(coins);
});

test.each(['', '0', '0.00', '-1', '1e3', '1,5', '.5', '1.', '0.000000001', 'all'])(
  '"%s" is nothing to pay',
  (text) => {
    expect(parseAmount(text)).toBeUndefined();
  },
);
