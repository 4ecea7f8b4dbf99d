import type { WalletTransaction } from '../../reducers/wallet/transactions.ts';

export const findTxById = (
  txid: string,
  transactions: readonly WalletTransaction[],
): WalletTransaction | undefined => transactions.find((transaction) => transaction?.txid === txid);
