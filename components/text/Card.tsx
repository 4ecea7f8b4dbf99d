/*
 * A div with the look of a card and a choice of paddings.
 */
import type { ComponentProps } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './Card.module.css';

export interface CardProps extends ComponentProps<'div'> {
  largePadding?: boolean;
  noPadding?: boolean;
  noVerticalPadding?: boolean;
}

/**
 * The padding flags don't exclude each other; when several are set, the stylesheet decides which
 * wins, not the order here.
 */
export const Card = ({ largePadding, noPadding, noVerticalPadding, className, ...rest }: CardProps) => (
  <div
    {...rest}
    className={cx(
      styles.card,
      largePadding && styles.largePadding,
      noVerticalPadding && styles.noVerticalPadding,
      noPadding && styles.noPadding,
      className,
    )}
  />
);
