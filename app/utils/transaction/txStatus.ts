/*
 * Derives a transaction's state from its block height, and finds transactions by id.
 */
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';

interface WithHeight {
  blockHeight?: number;
}

/** Whether a transaction waits for its block. */
export const isTxPending = (transaction?: WithHeight): boolean =>
  !!transaction && !(transaction.blockHeight && transaction.blockHeight > 0);

export const txConfirmations = (
  transaction: Pick<WalletTransaction, 'blockHeight'>,
  currentHeight: number,
): number => (isTxPending(transaction) ? 0 : currentHeight - transaction.blockHeight! + 1);

/**
 * Lists may have holes, which find visits as undefined; hence the optional access.
 */
export const findTxById = (
  txid: string,
  transactions: readonly WalletTransaction[],
): WalletTransaction | undefined => transactions.find((transaction) => transaction?.txid === txid);
