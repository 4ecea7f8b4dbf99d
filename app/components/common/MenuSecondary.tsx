import type { ReactNode } from 'react';
import styles from './MenuSecondary.module.css';

/** The side column that holds a page's menu. */
export const MenuSecondary = ({ children }: { children?: ReactNode }) => (
  <div className={styles.menu}>{children}</div>
);
