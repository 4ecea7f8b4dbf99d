/*
 * Finds a transaction by its id; `find` visits holes too, hence the `?.`.
 */
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';

export const findTxById = (
  txid: string,
  transactions: readonly WalletTransaction[],
): WalletTransaction | undefined => transactions.find((transaction) => transaction?.txid === txid);
