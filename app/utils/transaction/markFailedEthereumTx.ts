import type { AccountTransaction } from '@orvel/connect';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from './txStatus.ts';

type MarkedTransaction = Omit<AccountTransaction, 'type'> & Pick<WalletTransaction, 'type'>;

/**
 * A confirmed transaction may have moved nothing and cost its sender the fee all the same. What failed for others
 * has brought the account nothing and cost it nothing. The XRP Ledger's payments tell it in a field of their own.
 */
export const markFailedEthereumTx = (transaction: AccountTransaction): MarkedTransaction => {
  const { type, isFailed = transaction.ethereumSpecific?.status === 0 } = transaction;
  if (!isFailed || isTxPending(transaction)) return transaction;
  return type === 'sent' || type === 'self'
    ? { ...transaction, type: 'failed' }
    : { ...transaction, type: 'unknown', amount: '0', totalSpent: '0', targets: [] };
};
