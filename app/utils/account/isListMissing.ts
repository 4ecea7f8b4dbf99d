import type { Account } from '../../state/wallet/Account.ts';
import type { TransactionMap } from '../../state/wallet/WalletTransaction.ts';
import { getAccountTransactions } from './getAccountTransactions.ts';

/** Pending transactions don't outlast a restart. Without any other, the whole list is gone. */
export const isListMissing = (account: Account, transactions: TransactionMap): boolean =>
  !account.empty && !getAccountTransactions(transactions, account).length;
