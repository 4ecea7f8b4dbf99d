/*
 * A placeholder with a shorter script than the longest usual one costs the difference at the fee
 * rate: 34 − 25 = 9 bytes at 100 take 900 satoshis off 0.01 bitcoin.
 */
import { expect, test } from 'vitest';
import { leaveRoomForAddress } from './leaveRoomForAddress.ts';

test.each([
  ['btc', '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', '0.009991'],
  ['btc', 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4', '0.009988'],
  ['btc', 'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr', '0.01'],
  ['doge', 'DH5yaieqoZN36fDVciNyRueRGvGLR3mr7L', '0.01'],
  ['eth', `0x${'1'.repeat(40)}`, '0.01'],
] as const)('all of %s priced with %s leaves %s for any address', (symbol, placeholder, left) =>
  expect(leaveRoomForAddress('0.01', '100', symbol, placeholder)).toBe(left),
);
