/*
 * Runs the diff on lists written as short words, one for each row, and compares what it adds,
 * removes and announces in the same notation. The parser turns words into rows, and the writer
 * turns the three resulting lists back into text.
 */
import type { AccountTransaction } from '@orvel/connect';
import { expect, test } from 'vitest';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { createTransaction } from '../../testing/records.ts';
import { diffAccountTransactions } from './diffAccountTransactions.ts';

/** "a" waits, "a5" is in block 5, "a5*" in the block that replaced it, and "_" is a hole. */
const parse = (text: string) => {
  const rows: WalletTransaction[] = [];
  for (const [place, word] of text.split(' ').entries()) {
    if (!word || word === '_') continue;
    // The star ends the number, so "b2*" has height 2 like "b2"; a bare "a" gives NaN and thus -1,
    // which is pending.
    const blockHeight = Number.parseInt(word.slice(1), 10) || -1;
    // Writing by place keeps "_" as a real gap in the array, and the hash keeps the star, so only
    // the hash tells a replaced block.
    rows[place] = createTransaction({ txid: word[0], blockHeight, blockHash: word.slice(1) });
  }
  return rows;
};

const write = (rows: { txid: string; blockHash?: string }[]) =>
  rows.map(({ txid, blockHash }) => txid + blockHash).join(' ');

// biome-ignore format: one case a line
test.each([
  // stored, fresh, added, removed, announced
  ['an empty page', 'p b2 a1', '', '', 'p b2 a1', ''],
  ['the first payments', '', 'p b2 a1', 'p b2 a1', '', 'b2 a1'],
  ['a confirmation behind one that waits on', 'q p a1', 'q p2 a1', 'p2', 'p', 'p2'],
  ['a replaced payment', 'p', 'q', 'q', 'p', ''],
  ['two in one block', 'b2 a1', 'd3 c3 b2', 'd3 c3', '', 'd3 c3'],
  ['another payment in a replaced block', 'b2 a1', 'c2* a1', 'c2*', 'b2', 'c2*'],
  ['the same payment in a replaced block', 'b2 a1', 'b2* a1', '', '', ''],
  ['a dropped one, above a hole', 'e5 d4 c3 _ a1', 'd4 c3 b2', '', 'e5', ''],
  ['more than a page of news', 'b2 _ a1', 'e5 d4 c3', 'e5 d4 c3', 'b2 a1', 'e5 d4 c3'],
  ['a whole page of replaced blocks', 'e5 d4 _ b2', 'c3* b2*', 'c3* b2*', 'e5 d4 b2', ''],
])('%s', (_, stored, fresh, ...expected) => {
  // For the dropped one, c3 is the anchor and d4 above it is kept, so only e5 goes.
  const { add, remove, newTransactions } = diffAccountTransactions(parse(fresh) as AccountTransaction[], parse(stored));
  expect([add, remove, newTransactions].map(write)).toEqual(expected);
});
