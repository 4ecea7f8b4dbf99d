import type { ComponentProps, CSSProperties } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './Headings.module.css';

export interface HeadingProps extends ComponentProps<'h1'> {
  textAlign?: CSSProperties['textAlign'];
  /** Of the second and third level; the first is always of normal weight. */
  fontWeight?: CSSProperties['fontWeight'];
  /** The first level alone has a margin to leave out. */
  noMargin?: boolean;
}

const createHeading =
  (Level: 'h1' | 'h2' | 'h3') =>
  ({ textAlign, fontWeight, noMargin, className, style, ...rest }: HeadingProps) => (
    <Level
      {...rest}
      className={cx(styles.heading, styles[Level], noMargin && styles.noMargin, className)}
      style={{ textAlign, fontWeight: Level === 'h1' ? undefined : fontWeight, ...style }}
    />
  );

export const H1 = createHeading('h1');
export const H2 = createHeading('h2');
export const H3 = createHeading('h3');
