import type { WalletTransaction } from './WalletTransaction.ts';

/** By account key. A list is newest first, and may have holes where pages weren't loaded yet. */
export type TransactionMap = Record<string, WalletTransaction[]>;

export interface TransactionsState {
  transactions: TransactionMap;
  isLoading: boolean;
  error: string | null;
}
