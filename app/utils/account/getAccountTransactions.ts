import type { AccountIdentity } from '../../state/wallet/Account.ts';
import type { TransactionMap, WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { getAccountKey } from './accountIdentity.ts';

const NONE: WalletTransaction[] = [];

/** An account's transactions, newest first; holes stand where pages weren't loaded yet. */
export const getAccountTransactions = (
  transactions: TransactionMap,
  { descriptor, symbol, deviceState }: AccountIdentity,
): WalletTransaction[] => transactions[getAccountKey(descriptor, symbol, deviceState)] ?? NONE;
