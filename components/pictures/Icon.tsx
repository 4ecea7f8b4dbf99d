/*
 * Draws a named icon in a square box, as a button when it has a click handler and as a span
 * otherwise. Both get the same props, and the colour reaches the drawing as its fill.
 */
import type { CSSProperties, HTMLAttributes, Ref } from 'react';
import { cx } from '../theme/cx.ts';
import { Drawing } from './Drawing.tsx';
import { ICONS, type IconName } from './ICONS.ts';
import styles from './Icon.module.css';

export interface IconProps extends Omit<HTMLAttributes<HTMLElement>, 'color'> {
  icon: IconName;
  size?: number;
  color?: string;
  /** Turned over, when the icon can turn. */
  isActive?: boolean;
  /**
   * Without this `isActive` changes nothing; with it the icon has a class for either position.
   */
  canAnimate?: boolean;
  hoverColor?: string;
  /**
   * Changes the cursor only; it takes a click handler to make a button.
   */
  useCursorPointer?: boolean;
  ref?: Ref<HTMLElement>;
}

/** An icon with a click handler is a button: it takes the focus and needs an `aria-label`. */
export const Icon = ({
  icon,
  size = 24,
  color = 'var(--TYPE_LIGHT_GREY)',
  isActive,
  canAnimate,
  hoverColor,
  useCursorPointer,
  className,
  style,
  ref,
  ...rest
}: IconProps) => {
  const pixels = `${size}px`;
  const box = {
    ...rest,
    className: cx(
      styles.icon,
      (rest.onClick || useCursorPointer) && styles.pointer,
      canAnimate && (isActive ? styles.turned : styles.turnedBack),
      hoverColor && styles.hover,
      className,
    ),
    style: { width: pixels, height: pixels, '--hoverColor': hoverColor, ...style } as CSSProperties,
    children: (
      <Drawing
        url={ICONS[icon]}
        width={pixels}
        height={pixels}
        fill={color}
        className={styles.drawing}
        style={{ height: pixels, lineHeight: pixels }}
      />
    ),
  };
  // The explicit type keeps a click from submitting a form around the icon.
  return rest.onClick ? (
    <button type="button" ref={ref as Ref<HTMLButtonElement>} {...box} />
  ) : (
    <span ref={ref as Ref<HTMLSpanElement>} {...box} />
  );
};
