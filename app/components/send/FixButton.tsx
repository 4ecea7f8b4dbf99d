import type { ReactNode } from 'react';
import styles from './FixButton.module.css';

/** Stands in an error's text, and mends the value. */
export const FixButton = ({ onClick, children }: { onClick(): void; children: ReactNode }) => (
  <button type="button" className={styles.fix} onClick={onClick}>
    {children}
  </button>
);
