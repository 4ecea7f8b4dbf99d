import { expect, test } from 'vitest';
import { checkMessage, formatSignedMessage } from './signedMessage.ts';

test.each([
  ['', false, undefined],
  ['two\nlines', false, undefined],
  ['café', false, 'TR_ASCII_ONLY'],
  ['a'.repeat(1025), false, 'TR_TOO_LONG'],
  ['0XC0ffee', true, undefined],
  ['c0ffee', true, undefined],
  ['0x', true, 'DATA_NOT_VALID_HEX'],
  ['0xabc', true, 'DATA_NOT_VALID_HEX'],
  ['xyz', true, 'DATA_NOT_VALID_HEX'],
])('message %#', (message, isHex, error) => expect(checkMessage(message, isHex)).toBe(error));

test('the text block names the coin without its account type', () => {
  expect(formatSignedMessage({ message: 'Hi', address: '1A', signature: 'H=' }, 'Bitcoin (Legacy)')).toBe(
    '-----BEGIN BITCOIN SIGNED MESSAGE-----\nHi\n-----BEGIN SIGNATURE-----\n1A\nH=\n-----END BITCOIN SIGNED MESSAGE-----',
  );
});
