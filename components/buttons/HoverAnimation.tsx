import type { ReactNode } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './HoverAnimation.module.css';

/** A tint over the child and a margin around it while the pointer or the focus is there. */
export const HoverAnimation = ({ children, size }: { children?: ReactNode; size?: string }) => (
  <div className={cx(styles.box, size === 'tiny' && styles.tiny)}>{children}</div>
);
