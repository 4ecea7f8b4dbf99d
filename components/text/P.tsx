/*
 * Renders text in a div styled by size and weight classes. The caller's style is spread after
 * textAlign, so an alignment given there wins, and the caller's className is joined last.
 */
import type { ComponentProps, CSSProperties } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './P.module.css';
import type { TextSize } from './TextSize.ts';

export interface PProps extends ComponentProps<'div'> {
  size?: TextSize;
  weight?: 'normal' | 'bold';
  textAlign?: CSSProperties['textAlign'];
}

/** A paragraph; a block, so that it may hold blocks. */
export const P = ({ size = 'normal', weight = 'normal', textAlign, className, style, ...rest }: PProps) => (
  <div
    {...rest}
    className={cx(styles.paragraph, styles[size], weight !== 'normal' && styles.bold, className)}
    style={{ textAlign, ...style }}
  />
);
