/*
 * Renders one div while `show` is truthy and null otherwise, so a closed menu leaves no element
 * behind that could take clicks meant for the page.
 */
import { cx } from '@orvel/components';
import styles from './Backdrop.module.css';

interface Props {
  show?: boolean;
  animated?: boolean;
  zIndex?: number;
  onClick?(): void;
  className?: string;
}

/** Dims the window behind an open menu. */
export const Backdrop = ({ show, animated, zIndex = 2, onClick, className }: Props) =>
  show ? (
    <div
      aria-hidden
      className={cx(styles.backdrop, animated && styles.animated, className)}
      style={{ zIndex }}
      onClick={onClick}
    />
  ) : null;
