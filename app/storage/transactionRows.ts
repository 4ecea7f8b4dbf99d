import type { TransactionMap, WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { getAccountKey } from '../utils/account/accountIdentity.ts';
import { isTxPending } from '../utils/transaction/txStatus.ts';
import type { Change, KeyOf, TransactionRow } from './DatabaseSchema.ts';

// A row's order is its place in the list, so that pages which aren't loaded leave holes. New transactions come in front
// of the others: the first place then sinks below zero, and no row behind it has to be written again. The lowest order
// below zero is therefore the beginning of the list, and what a start needs to put the rows back into their places.

type List = readonly (WalletTransaction | undefined)[];

const getRowKey = ({ deviceState, descriptor, txid, type }: WalletTransaction): KeyOf<'txs'> => [
  deviceState,
  descriptor,
  txid,
  type,
];

/** Pending transactions aren't stored and take no place; the holes of pages that aren't loaded do. */
const getStored = (list: List): List => Array.from(list).filter((tx) => !isTxPending(tx));

/**
 * What turns the stored rows of one list into those of the other. `first` is the order of the first place. It sinks
 * with each new transaction in front, so that the rows behind it keep theirs.
 */
export const diffTransactions = (
  before: List,
  after: List,
  first = 0,
): { changes: Change[]; first: number } => {
  const [old, next] = [getStored(before), getStored(after)];
  const countKept = (start: number) =>
    next.reduce((count, tx, place) => (tx && tx === old[start + place - first] ? count + 1 : count), 0);
  // Below zero, the first place has to be taken: the lowest order tells where the list begins.
  const starts = [0, first, first + old.length - next.length].filter(
    (start) => !start || (start < 0 && next[0]),
  );
  const [start = 0] = starts.toSorted((a, b) => countKept(b) - countKept(a));
  const shift = start - first;

  const gone = new Map<string, WalletTransaction>();
  for (const [place, tx] of old.entries())
    if (tx && tx !== next[place - shift]) gone.set(getRowKey(tx).join(), tx);
  const rows = next.flatMap((tx, place): TransactionRow[] =>
    tx && tx !== old[place + shift] ? [{ tx, order: start + place }] : [],
  );
  for (const { tx } of rows) gone.delete(getRowKey(tx).join());
  return {
    first: start,
    changes: [
      ...[...gone.values()].map((tx): Change => ({ store: 'txs', op: 'delete', key: getRowKey(tx) })),
      ...rows.map((value): Change => ({ store: 'txs', op: 'put', value })),
    ],
  };
};

/** The order of each account's first place: zero unless transactions came in front of those stored before. */
export const findFirstOrders = (rows: readonly TransactionRow[]): Record<string, number> => {
  const orders: Record<string, number> = {};
  for (const { tx, order } of rows) {
    const key = getAccountKey(tx.descriptor, tx.symbol, tx.deviceState);
    orders[key] = Math.min(orders[key] ?? 0, order);
  }
  return orders;
};

export const buildTransactionMap = (
  rows: readonly TransactionRow[],
  firstOrders: Record<string, number>,
): TransactionMap => {
  const map: TransactionMap = {};
  for (const { tx, order } of rows) {
    const key = getAccountKey(tx.descriptor, tx.symbol, tx.deviceState);
    map[key] ??= [];
    map[key][order - firstOrders[key]!] = tx;
  }
  return map;
};
