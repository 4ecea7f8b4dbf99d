import type { ComponentProps } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './ButtonPin.module.css';

/** A key of the PIN matrix. It never shows its digit: only the device does. */
export const ButtonPin = ({ className, ...rest }: ComponentProps<'button'>) => (
  <button type="button" {...rest} className={cx(styles.key, className)} />
);
