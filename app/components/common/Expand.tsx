import { cx } from '@orvel/components';
import type { ReactNode } from 'react';
import styles from './Expand.module.css';

interface Props {
  isOpen: boolean;
  className?: string;
  children?: ReactNode;
}

/** Slides open and shut. What it holds stays mounted, hidden and out of the keyboard's reach. */
export const Expand = ({ isOpen, className, children }: Props) => (
  <div className={cx(styles.expand, isOpen && styles.open)} inert={!isOpen}>
    <div className={className}>{children}</div>
  </div>
);
