/*
 * Checks the text and number conversions as tables of input and expected output, with edge cases
 * such as zero, odd digit counts and empty text.
 */
import { expect, it } from 'vitest';
import { btckb2satoshib, formatAmount, formatTime, messageToHex, stripHexPrefix } from './formatUtils.ts';

// The 30-digit amount is beyond what a double holds exactly, so it passes only with decimal
// arithmetic on the text.
it.each([
  ['150000000', 8, '1.5 BTC'],
  ['1', 18, '0.000000000000000001 BTC'],
  ['123456789012345678901234567890', 8, '1234567890123456789012.3456789 BTC'],
  [0, 8, '0 BTC'],
])('writes %s exactly', (amount, decimals, text) => {
  expect(formatAmount(amount, { decimals, shortcut: 'BTC' })).toBe(text);
});

// Whole hours keep their trailing space.
it.each([
  [undefined, 'No time estimate'],
  [0, 'No time estimate'],
  [45, '45 minutes'],
  [61, '1 hour 1 minutes'],
  [120, '2 hours '],
])('writes %s minutes', (minutes, text) => {
  expect(formatTime(minutes)).toBe(text);
});

// "ABC" has an odd count of digits and gains a leading zero; "hello" is not hex, so its UTF-8
// bytes are written.
it.each([
  ['0xABC', '0abc'],
  ['0Xff', 'ff'],
  ['hello', '68656c6c6f'],
  ['0x', ''],
  ['ž', 'c5be'],
  ['', ''],
])('writes the message "%s" in hex', (message, hex) => {
  expect(messageToHex(message)).toBe(hex);
});

// 0.000015 times 100,000 is 1.5, which becomes 2.
it('converts fees per kilobyte, halves up', () => {
  expect(['0.00001', '0.000015', '0.0002'].map(btckb2satoshib)).toEqual(['1', '2', '20']);
});

it('drops only a leading hex prefix', () => {
  expect(['0x0x1', '0X1', '10x'].map(stripHexPrefix)).toEqual(['0x1', '1', '10x']);
});
