/*
 * Draws a square box with a bordered one inside it, 100 pixels wide by default; a caller's `style`
 * can resize the outer box only.
 */
import type { ComponentProps } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './Loader.module.css';

interface Props extends ComponentProps<'div'> {
  size?: number;
  strokeWidth?: number;
}

export const Loader = ({ size = 100, strokeWidth = 2, className, style, ...rest }: Props) => (
  <div {...rest} className={cx(styles.loader, className)} style={{ width: size, height: size, ...style }}>
    <div style={{ width: size, height: size, borderWidth: strokeWidth }} />
  </div>
);
