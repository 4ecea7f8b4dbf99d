import type { TransactionMap, WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { getAccountKey } from '../utils/account/accountIdentity.ts';
import { isTxPending } from '../utils/transaction/txStatus.ts';
import type { Change, KeyOf, TransactionRow } from './DatabaseSchema.ts';

type List = readonly (WalletTransaction | undefined)[];

const getRowKey = ({ deviceState, descriptor, txid, type }: WalletTransaction): KeyOf<'txs'> => [
  deviceState,
  descriptor,
  txid,
  type,
];

/**
 * What turns the stored rows of one list into those of the other. Pending transactions aren't stored and take no
 * place; the holes of pages that aren't loaded do.
 */
export const diffTransactions = (before: List, after: List): Change[] => {
  const gone = new Map<string, WalletTransaction>();
  const rows: TransactionRow[] = [];
  for (let i = 0, j = 0, order = 0; i < before.length || j < after.length; i++, j++, order++) {
    while (isTxPending(before[i])) i++;
    while (isTxPending(after[j])) j++;
    const old = before[i];
    const tx = after[j];
    if (old === tx) continue;
    if (old) gone.set(getRowKey(old).join(), old);
    if (tx) rows.push({ tx, order });
  }
  for (const { tx } of rows) gone.delete(getRowKey(tx).join());
  return [
    ...[...gone.values()].map((tx): Change => ({ store: 'txs', op: 'delete', key: getRowKey(tx) })),
    ...rows.map((value): Change => ({ store: 'txs', op: 'put', value })),
  ];
};

export const buildTransactionMap = (rows: readonly TransactionRow[]): TransactionMap => {
  const map: TransactionMap = {};
  for (const { tx, order } of rows) {
    const key = getAccountKey(tx.descriptor, tx.symbol, tx.deviceState);
    map[key] ??= [];
    map[key][order] = tx;
  }
  return map;
};
