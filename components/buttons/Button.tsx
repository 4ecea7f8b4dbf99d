/*
 * Draws a native button with an optional label and one sign beside it: an icon, or a spinner while
 * loading. The variant sets a class, the default icon size and the default icon colour; `size` and
 * `color` from the caller win over these. Other props reach the native element after `type`, so a
 * caller can make it a submit button, but `disabled` is set later and follows `isDisabled` and
 * `isLoading`.
 */
import type { ComponentProps } from 'react';
import type { IconName } from '../pictures/ICONS.ts';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import styles from './Button.module.css';
import { RingSpinner } from './RingSpinner.tsx';

export type ButtonVariant = 'primary' | 'secondary' | 'tertiary' | 'danger';

export interface ButtonProps extends Omit<ComponentProps<'button'>, 'color'> {
  variant?: ButtonVariant;
  icon?: IconName;
  /** Of the icon; the button itself has one size. */
  size?: number;
  /** Of the icon and of the spinner. */
  color?: string;
  fullWidth?: boolean;
  /** Tertiary buttons only: white at rest. */
  isWhite?: boolean;
  /**
   * Wins over the native `disabled`, which counts only where this is undefined.
   */
  isDisabled?: boolean;
  /** A spinner in the icon's place; clicks do nothing. */
  isLoading?: boolean;
  alignIcon?: 'left' | 'right';
}

const ICON_COLORS = {
  primary: 'var(--TYPE_WHITE)',
  secondary: 'var(--SECONDARY_TEXT)',
  tertiary: 'var(--TYPE_DARK_GREY)',
  danger: 'var(--TYPE_WHITE)',
};

/**
 * A primary icon is 14 pixels beside a label and 16 alone; a tertiary one is 12 in both cases.
 */
const getIconSize = (variant: ButtonVariant, hasLabel: boolean) => {
  if (variant === 'tertiary') return 12;
  return hasLabel ? 14 : 16;
};

export const Button = ({
  children,
  variant = 'primary',
  icon,
  size,
  color,
  fullWidth,
  isWhite,
  disabled,
  isDisabled = disabled,
  isLoading,
  alignIcon = 'left',
  className,
  ...rest
}: ButtonProps) => {
  const hasLabel = Boolean(children);
  const iconSize = size ?? getIconSize(variant, hasLabel);
  // As large as the icon that it stands for, so that the button keeps its size.
  const spinnerSize = icon || !hasLabel ? iconSize : undefined;
  // Loading takes precedence over the icon, and with neither of them nothing is drawn. The class
  // for the side is left out where there is no label.
  const sign = isLoading ? (
    <span
      className={cx(styles.spinner, hasLabel && styles[alignIcon])}
      style={{ minWidth: spinnerSize, minHeight: spinnerSize }}
    >
      <RingSpinner size={10} color={color} />
    </span>
  ) : (
    icon && (
      <span className={cx(styles.sign, hasLabel && styles[alignIcon])}>
        <Icon
          icon={icon}
          size={iconSize}
          color={color ?? (isDisabled ? 'var(--TYPE_LIGHT_GREY)' : ICON_COLORS[variant])}
        />
      </span>
    )
  );
  return (
    <button
      type="button"
      {...rest}
      disabled={isDisabled || isLoading}
      aria-busy={isLoading || undefined}
      className={cx(
        styles.button,
        styles[variant],
        hasLabel && styles.labelled,
        variant === 'tertiary' && isWhite && styles.white,
        isDisabled && styles.disabled,
        fullWidth && styles.fullWidth,
        className,
      )}
    >
      {alignIcon === 'left' && sign}
      {children}
      {alignIcon === 'right' && sign}
    </button>
  );
};
