/*
 * Maps a transaction's type to the sign of its amount and its icon.
 */
import type { IconName } from '@orvel/components';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';

type TransactionType = WalletTransaction['type'];

interface Look {
  sign?: 'pos' | 'neg';
  icon: IconName;
}

const LOOKS: Record<TransactionType, Look> = {
  recv: { sign: 'pos', icon: 'RECEIVE' },
  sent: { sign: 'neg', icon: 'SEND' },
  self: { sign: 'neg', icon: 'SEND' },
  failed: { sign: 'neg', icon: 'CROSS' },
  unknown: { icon: 'QUESTION' },
};

export const txAmountSign = ({ type }: Pick<WalletTransaction, 'type'>): 'pos' | 'neg' | undefined =>
  LOOKS[type]?.sign;

/**
 * A type missing from the table gets the question mark; its sign stays undefined, as for unknown.
 */
export const txTypeIcon = (type: TransactionType): IconName => (LOOKS[type] ?? LOOKS.unknown).icon;
