/*
 * Plays a series of lists through `diffTransactions`, applies the changes to a map that stands for
 * the store, and rebuilds the list from its rows alone after each step. The number of changes is
 * checked too, so that needless rewriting fails.
 */
import { expect, test } from 'vitest';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { createTransaction } from '../testing/records.ts';
import type { TransactionRow } from './DatabaseSchema.ts';
import { buildTransactionMap, diffTransactions, findFirstOrders } from './transactionRows.ts';

const known = new Map<string, WalletTransaction>();

/** Each letter is a confirmed transaction, a dot a place whose page isn't loaded, "p" a pending one. */
const createList = (text: string) =>
  [...text].map((txid) => {
    if (txid === '.') return undefined;
    // `diffTransactions` compares by identity, so a letter has to give the same object in each
    // list or it would count as changed.
    if (!known.has(txid))
      known.set(txid, createTransaction({ txid, descriptor: 'x', blockHeight: txid === 'p' ? -1 : 7 }));
    return known.get(txid);
  });

test.each<[lists: string[], writes: number]>([
  [['abc', 'nabc', 'onabc'], 2],
  [['abc', 'nabc', 'nabcde'], 3],
  [['abc', 'pabc', 'pabc..fg', 'pabcdefg'], 4],
  [['abcdef', 'nabcdef', 'abcdef'], 2],
  [['abc', 'bc'], 3],
  [['abc', 'nabc', '', '....fgh', '.a..fgh'], 6],
])('the stored rows follow %j with %i writes', (lists, writes) => {
  const rows = new Map<string, TransactionRow>();
  let first = 0;
  let before = createList('');
  let count = 0;
  for (const text of lists) {
    const after = createList(text);
    const diff = diffTransactions(before, after, first);
    for (const change of diff.changes)
      if (change.op === 'put')
        rows.set((change.value as TransactionRow).tx.txid, change.value as TransactionRow);
      else if (change.op === 'delete') rows.delete((change.key as string[])[2]!);
    // Filling an empty list isn't counted. From "abc" to "bc" there are 3 changes: "a" is deleted,
    // and "b" and "c" are put at 0 and 1.
    if (before.length) count += diff.changes.length;
    [before, first] = [after, diff.first];

    const loaded = [...rows.values()];
    const [list = []] = Object.values(buildTransactionMap(loaded, findFirstOrders(loaded)));
    expect(Array.from(list, (tx) => tx?.txid ?? '.').join('')).toBe(text.replaceAll('p', ''));
  }
  expect(count).toBe(writes);
});
