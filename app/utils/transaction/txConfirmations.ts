/*
 * Counts confirmations with the transaction's own block included: height 118 at 120 gives 3,
 * pending gives 0.
 */
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from './isTxPending.ts';

export const txConfirmations = (
  transaction: Pick<WalletTransaction, 'blockHeight'>,
  currentHeight: number,
): number => (isTxPending(transaction) ? 0 : currentHeight - transaction.blockHeight! + 1);
