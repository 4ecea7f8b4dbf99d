/*
 * Lays out the tabs of a sub-page and renders each as a real button, leaving the choice of the
 * active one to the caller.
 */
import { cx } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import styles from './WalletLayoutNavigation.module.css';

/** The tabs of an account's sub-page. */
export const WalletLayoutNavigation = ({ children }: { children?: ReactNode }) => (
  <div className={styles.bar}>{children}</div>
);

interface LinkProps {
  title: MessageId;
  active: boolean;
  onClick(): void;
  'data-test'?: string;
}

/**
 * The rest carries onClick and the test id. The active state is set twice, for assistive
 * technology and for the style.
 */
export const WalletLayoutNavLink = ({ title, active, ...rest }: LinkProps) => (
  <button type="button" {...rest} aria-current={active} className={cx(styles.tab, active && styles.active)}>
    <Translation id={title} />
  </button>
);
