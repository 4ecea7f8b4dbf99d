/*
 * Checks the generated marker texts: their shape for a few real messages, and that no two share a
 * number.
 */
import { expect, test } from 'vitest';
import type { MessageId } from '../messages/english.ts';
import { pseudoLanguage } from './pseudoLanguage.ts';

// "N" stands for the number, which depends on where the id falls among all sorted ids and so
// shifts when messages are added. A plural message, as in the fourth case, has its arguments
// written as `count={count}`.
test.each<[MessageId, string]>([
  ['AMOUNT', 'crwdnsN:0crwdneN:0'],
  ['CUSTOM_FEE_NOT_IN_RANGE', 'crwdnsN:0{minFee}crwdndN:0{maxFee}crwdneN:0'],
  ['LABELING_ACCOUNT_WITH_TYPE', 'crwdnsN:0#{index}crwdndN:0{type}crwdneN:0'],
  ['TR_COUNT_WALLETS', 'crwdnsN:0count={count}crwdndN:0count={count}crwdneN:0'],
  ['RECIPIENT_FORMAT_CHECKSUM', 'crwdnsN:0crwdneN:0'],
])('%s shows markers and arguments only', (id, expected) => {
  const text = pseudoLanguage[id]!;
  // The first run of digits belongs to the opening marker, which every text begins with.
  const number = /\d+/.exec(text)![0];
  expect(text).toBe(expected.replaceAll('N', number));
});

test('every text has a number of its own', () => {
  const numbers = Object.values(pseudoLanguage).map((text) => /\d+/.exec(text)![0]);
  // A set drops repeats, so the sizes are equal only if all numbers differ.
  expect(new Set(numbers).size).toBe(numbers.length);
});
