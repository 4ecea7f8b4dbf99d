import { expect, test } from 'vitest';
import { fromFiatCurrency, toFiatCurrency } from './fiatCurrency.ts';
import { calcFiatValueMap, sumFiatValueMap } from './fiatValueMap.ts';
import { amountToBaseUnits, formatAmount } from './formatAmount.ts';
import { formatNetworkAmount, networkAmountToBaseUnits } from './formatNetworkAmount.ts';

test.each([
  ['100000000', 'btc', '1'],
  ['1', 'btc', '0.00000001'],
  ['2100000000000000', 'btc', '21000000'],
  ['1500000000000000000', 'eth', '1.5'],
  // More digits than a float can hold.
  ['120000000123456789012345678', 'eth', '120000000.123456789012345678'],
  ['1', 'eth', '0.000000000000000001'],
  ['-3', 'xrp', '-0.000003'],
])('%s base units of %s are %s, and back', (baseUnits, symbol, amount) => {
  expect(formatNetworkAmount(baseUnits, symbol)).toBe(amount);
  expect(networkAmountToBaseUnits(amount, symbol)).toBe(baseUnits);
});

test('amounts that make no sense', () => {
  expect(formatAmount('abc', 8)).toBe('-1');
  expect(amountToBaseUnits('', 8)).toBe('-1');
  expect(networkAmountToBaseUnits('', 'btc')).toBe('0');
  expect(formatNetworkAmount('5', 'xyz', true)).toBe('5');
  expect(formatNetworkAmount('5', 'xrp', true)).toBe('0.000005 XRP');
});

test.each([
  ['1,5', undefined, '3.00'],
  ['1,5', -1, '3'],
  ['0.0025', undefined, '0.01'],
  ['0.000000000000000001', -1, '0.000000000000000002'],
  ['1.', undefined, '2.00'],
  ['1,5,5', undefined, null],
  ['', undefined, null],
])('%s at a rate of 2 with %s decimals is worth %s', (amount, decimals, value) => {
  expect(toFiatCurrency(amount, 'usd', { usd: 2 }, decimals)).toBe(value);
});

test('the way back from a currency, and no way without a rate', () => {
  expect(fromFiatCurrency('1', 'usd', { usd: 3 }, 8)).toBe('0.33333333');
  expect(fromFiatCurrency('1', 'usd', { usd: 3 })).toBe('0.33333333333333333333');
  expect(fromFiatCurrency('1', 'usd', { usd: 0 })).toBeNull();
  expect(toFiatCurrency('1', 'eur', { usd: 3 })).toBeNull();
});

test('values in many currencies are summed without losing a cent', () => {
  const value = calcFiatValueMap('0.1', { usd: 1, eur: 0.9 });
  expect(value).toEqual({ usd: '0.10', eur: '0.09' });
  expect(sumFiatValueMap(value, { usd: '0.2', czk: '1' })).toEqual({ usd: '0.3', eur: '0.09', czk: '1' });
});
