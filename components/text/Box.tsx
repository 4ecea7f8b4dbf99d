/*
 * A div with the look of a box, whose left border can show an input state in the theme's colour.
 */
import type { ComponentProps } from 'react';
import { cx } from '../theme/cx.ts';
import { getStateColor, type InputState } from '../theme/getStateColor.ts';
import { useTheme } from '../theme/ThemeContext.tsx';
import styles from './Box.module.css';

export interface BoxProps extends ComponentProps<'div'> {
  state?: InputState;
}

export const Box = ({ state, className, style, ...rest }: BoxProps) => {
  const theme = useTheme();
  // Without a state no border colour is set inline, and the stylesheet decides.
  return (
    <div
      {...rest}
      className={cx(styles.box, state && styles.stateful, className)}
      style={{ borderLeftColor: state && getStateColor(state, theme), ...style }}
    />
  );
};
