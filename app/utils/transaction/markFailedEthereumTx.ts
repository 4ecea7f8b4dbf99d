import type { AccountTransaction } from '@orvel/connect';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from './txStatus.ts';

/** A confirmed transaction may have moved nothing and cost its fee all the same. */
export const markFailedEthereumTx = (
  transaction: AccountTransaction,
): Omit<AccountTransaction, 'type'> & Pick<WalletTransaction, 'type'> =>
  !isTxPending(transaction) && transaction.ethereumSpecific?.status === 0
    ? { ...transaction, type: 'failed' }
    : transaction;
