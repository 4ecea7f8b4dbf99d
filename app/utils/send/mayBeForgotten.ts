import type { AccountInfo } from '@orvel/connect';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { RIPPLE_EPOCH } from '../transaction/toWalletTransaction.ts';

/**
 * Whether an XRP payment that a server doesn't know may be older than what that keeps, as many keep only the ledger's
 * last days: its number is used, and nothing that the server lists is older.
 */
export const mayBeForgotten = (
  { sequence, sentAt }: Pick<RecentPayment, 'sequence' | 'sentAt'>,
  { misc, history }: AccountInfo,
): boolean => {
  const time = sentAt / 1000 - RIPPLE_EPOCH;
  return (
    sequence !== undefined &&
    (misc?.sequence ?? 0) > sequence &&
    !history.transactions?.some(({ blockTime = time }) => blockTime < time)
  );
};
