import { expect, test } from 'vitest';
import { formatCoinBalance } from './formatCoinBalance.ts';

// With one whole digit, eight decimals are left. "3.0000000001" is cut to a whole number, so it
// reads "3.00" without the "…".
test.each([
  ['0', '0'],
  ['many', '0'],
  ['25', '25'],
  ['1.5', '1.5'],
  ['0.00000001', '0.00000001'],
  ['1.123456789', '1.12345678…'],
  ['-1.123456789', '-1.12345678…'],
  ['3.0000000001', '3.00'],
  ['12345678.99', '12345678.9…'],
  ['100000000', '100m'],
  ['100000000.1', '100m+'],
])('a balance of %s reads %s', (amount, text) => {
  expect(formatCoinBalance(amount)).toBe(text);
});
