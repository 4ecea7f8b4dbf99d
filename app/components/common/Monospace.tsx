import type { ReactNode } from 'react';
import styles from './Monospace.module.css';

/** For what is compared letter by letter: an address, a key, a transaction's id. */
export const Monospace = ({ children }: { children?: ReactNode }) => (
  <span className={styles.text}>{children}</span>
);
