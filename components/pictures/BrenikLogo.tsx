/*
 * Shows a logo as an inline drawing in a span of the wanted size.
 */
import type { ComponentProps } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './BrenikLogo.module.css';
import { Drawing } from './Drawing.tsx';
import { LOGOS, type LogoName } from './LOGOS.ts';

export interface BrenikLogoProps extends ComponentProps<'span'> {
  /**
   * Either case will do: "orvel" becomes "ORVEL" before the lookup, so the keys of LOGOS must stay
   * upper-case.
   */
  type: LogoName | Lowercase<LogoName>;
  width?: number | string;
  height?: number | string;
}

const toLength = (size: number | string) => (typeof size === 'number' ? `${size}px` : size);

/**
 * Only a numeric height is also set on the svg itself; a string such as "auto" stays in the CSS.
 */
export const BrenikLogo = ({
  type,
  width = 'auto',
  height = 'auto',
  className,
  style,
  ...rest
}: BrenikLogoProps) => (
  <span
    {...rest}
    className={cx(styles.logo, className)}
    style={{ width: toLength(width), height: toLength(height), ...style }}
  >
    <Drawing
      url={LOGOS[type.toUpperCase() as LogoName]}
      height={typeof height === 'number' ? toLength(height) : undefined}
      className={styles.drawing}
      style={{ height: toLength(height) }}
    />
  </span>
);
