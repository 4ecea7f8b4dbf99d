import type { TransactionMap, WalletTransaction } from '../../reducers/wallet/transactions.ts';
import type { AccountIdentity } from './getAccountIdentity.ts';
import { getAccountKey } from './getAccountKey.ts';

const NONE: WalletTransaction[] = [];

/** An account's transactions, newest first; holes stand where pages weren't loaded yet. */
export const getAccountTransactions = (
  transactions: TransactionMap,
  { descriptor, symbol, deviceState }: AccountIdentity,
): WalletTransaction[] => transactions[getAccountKey(descriptor, symbol, deviceState)] ?? NONE;
