/*
 * Looks up amount sign and icon by transaction type in one shared table.
 */
import type { IconName } from '@orvel/components';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';

type TransactionType = WalletTransaction['type'];

const TYPES: Record<TransactionType, { sign?: 'pos' | 'neg'; icon: IconName }> = {
  recv: { sign: 'pos', icon: 'RECEIVE' },
  sent: { sign: 'neg', icon: 'SEND' },
  self: { sign: 'neg', icon: 'SEND' },
  failed: { sign: 'neg', icon: 'CROSS' },
  unknown: { icon: 'QUESTION' },
};

export const txAmountSign = ({ type }: Pick<WalletTransaction, 'type'>): 'pos' | 'neg' | undefined =>
  TYPES[type]?.sign;

/**
 * Falls back to the question mark for a type outside the table, where the sign is undefined.
 */
export const txTypeIcon = (type: TransactionType): IconName => (TYPES[type] ?? TYPES.unknown).icon;
