/*
 * Draws the icon that `txTypeIcon` picks for a transaction's type, in red if it failed. A small
 * clock is added while the transaction is pending, whatever its type.
 */
import { Icon } from '@orvel/components';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { txTypeIcon } from '../../utils/transaction/txTypes.ts';
import styles from './TransactionTypeIcon.module.css';

interface Props {
  type: WalletTransaction['type'];
  isPending: boolean;
}

export const TransactionTypeIcon = ({ type, isPending }: Props) => (
  <span className={styles.icon}>
    <Icon icon={txTypeIcon(type)} size={24} color={type === 'failed' ? 'var(--TYPE_RED)' : undefined} />
    {isPending && <Icon icon="CLOCK" size={12} color="var(--TYPE_ORANGE)" className={styles.clock} />}
  </span>
);
