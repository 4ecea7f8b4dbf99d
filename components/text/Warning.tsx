/*
 * Shows its children next to a small warning icon; stateless, and the box stands even without
 * children.
 */
import type { ReactNode } from 'react';
import { Icon } from '../pictures/Icon.tsx';
import styles from './Warning.module.css';

export const Warning = ({ children }: { children?: ReactNode }) => (
  <div className={styles.warning}>
    <div className={styles.icon}>
      <Icon icon="WARNING_ACTIVE" size={16} />
    </div>
    <div className={styles.text}>{children}</div>
  </div>
);
