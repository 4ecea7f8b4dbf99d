/*
 * Draws a card with a warning icon and a translated title, an optional action after the title, and
 * the caller's content below.
 */
import { Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import styles from './ChangeFee.module.css';

/**
 * data-test is required and reaches the card's div through the rest props.
 */
interface Props {
  title: MessageId;
  action?: ReactNode;
  'data-test': string;
  children: ReactNode;
}

/** What else a fee bump does. */
export const WarningCard = ({ title, action, children, ...rest }: Props) => (
  <div {...rest} className={styles.card}>
    <div className={styles.warning}>
      <Icon icon="WARNING_ACTIVE" size={16} color="var(--TYPE_ORANGE)" />
      <span className={styles.grow}>
        <Translation id={title} />
      </span>
      {action}
    </div>
    {children}
  </div>
);
