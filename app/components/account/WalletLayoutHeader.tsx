import { H2 } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { AccountFormCloseButton } from '../navigation/AccountFormCloseButton.tsx';
import styles from './WalletLayoutHeader.module.css';

/** Heads a sub-page of an account. Its children stand before the close button. */
export const WalletLayoutHeader = ({ title, children }: { title: MessageId; children?: ReactNode }) => (
  <div className={styles.header}>
    <H2 fontWeight="var(--FONT_WEIGHT_DEMI_BOLD)" className={styles.title}>
      <Translation id={title} />
    </H2>
    {children}
    <AccountFormCloseButton isWhite />
  </div>
);
