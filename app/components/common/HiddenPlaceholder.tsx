import { cx } from '@orvel/components';
import type { ComponentProps, CSSProperties } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import styles from './HiddenPlaceholder.module.css';

interface Props extends Omit<ComponentProps<'span'>, 'style'> {
  /** Of the blur, in pixels: at least. */
  intensity?: number;
}

/**
 * Blurs an amount in discreet mode, unless the pointer is over it, or the keyboard is on its button or in a row
 * marked `data-reveal-on-focus`.
 */
export const HiddenPlaceholder = ({ intensity = 5, className, ...rest }: Props) => {
  const isDiscreet = useSelector(({ wallet }) => wallet.settings.discreetMode);
  return (
    <span
      {...rest}
      className={cx(isDiscreet && styles.hidden, className)}
      style={isDiscreet ? ({ '--intensity': `${intensity}px` } as CSSProperties) : undefined}
    />
  );
};
