/*
 * Draws a checkbox that is announced as a switch and shows only what `checked` says, so the caller
 * must pass the new state back after `onChange`.
 */
import type { ComponentProps } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './Switch.module.css';

/**
 * `className` and the other input props go to the input, while `dataTest` marks the box around it.
 */
export interface SwitchProps extends Omit<ComponentProps<'input'>, 'onChange'> {
  checked: boolean;
  onChange?: (isOn: boolean) => void;
  isDisabled?: boolean;
  isSmall?: boolean;
  dataTest?: string;
}

export const Switch = ({
  checked,
  onChange,
  isDisabled,
  isSmall,
  dataTest,
  className,
  ...rest
}: SwitchProps) => (
  <div data-test={dataTest} className={styles.box}>
    <input
      {...rest}
      type="checkbox"
      role="switch"
      checked={checked}
      aria-checked={checked}
      disabled={isDisabled}
      className={cx(styles.switch, isSmall && styles.small, className)}
      onChange={({ target }) => onChange?.(target.checked)}
    />
  </div>
);
