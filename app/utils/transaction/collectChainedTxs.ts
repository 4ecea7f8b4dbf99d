import type { TransactionMap, WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from './txStatus.ts';

export interface ChainedTxs {
  /** Of the account. */
  key: string;
  txs: WalletTransaction[];
}

const spends = (transaction: WalletTransaction, txid: string) =>
  isTxPending(transaction) && transaction.details.vin.some((input) => input.txid === txid);

const mergeByKey = (entries: ChainedTxs[]): ChainedTxs[] => {
  const merged = new Map<string, ChainedTxs>();
  for (const { key, txs } of entries) {
    const first = merged.get(key);
    if (!first) merged.set(key, { key, txs: [...txs] });
    else first.txs.push(...txs.filter(({ txid }) => !first.txs.some((known) => known.txid === txid)));
  }
  return [...merged.values()];
};

/** The pending transactions that spend an output of this one, and those that spend theirs, by account. */
export const collectChainedTxs = (txid: string, transactions: TransactionMap): ChainedTxs[] => {
  // A payment between own accounts stands in both: each way through a chain of them would double the work.
  const known = new Map<string, ChainedTxs[]>();
  const collect = (spent: string): ChainedTxs[] => {
    const chain =
      known.get(spent) ??
      Object.entries(transactions).flatMap(([key, list]) => {
        const txs = list.filter((transaction) => spends(transaction, spent));
        return txs.length ? mergeByKey([{ key, txs }, ...txs.flatMap((next) => collect(next.txid))]) : [];
      });
    known.set(spent, chain);
    return chain;
  };
  return collect(txid);
};

/** What a replacement of this transaction would take with it, in any of the user's accounts; each once. */
export const listChainedTxs = (
  transaction: WalletTransaction,
  transactions: TransactionMap,
): WalletTransaction[] => {
  if (!isTxPending(transaction)) return [];
  const all = collectChainedTxs(transaction.txid, transactions).flatMap(({ txs }) => txs);
  return all.filter(({ txid }, index) => all.findIndex((other) => other.txid === txid) === index);
};
