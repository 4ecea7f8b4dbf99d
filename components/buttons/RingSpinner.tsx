/*
 * Sizes and colours four empty spans as one spinner and passes the line width on as the custom
 * property `--stroke`, hence the cast.
 */
import type { CSSProperties } from 'react';
import styles from './RingSpinner.module.css';

interface Props {
  size: number;
  strokeWidth?: number;
  color?: string;
}

/** Four arcs that chase each other. */
export const RingSpinner = ({ size, strokeWidth = 1, color }: Props) => (
  <span
    className={styles.spinner}
    style={{ width: size, height: size, color, '--stroke': `${strokeWidth}px` } as CSSProperties}
  >
    <span />
    <span />
    <span />
    <span />
  </span>
);
