/*
 * Shows the picture of a coin as an inline drawing in a span of the same height.
 */
import type { ComponentProps } from 'react';
import { cx } from '../theme/cx.ts';
import { COINS, type CoinSymbol } from './COINS.ts';
import styles from './CoinLogo.module.css';
import { Drawing } from './Drawing.tsx';

export interface CoinLogoProps extends ComponentProps<'span'> {
  symbol: CoinSymbol;
  size?: number;
}

/**
 * A caller's `style` comes last and may change the height of the outer span, but the drawing keeps
 * to `size`.
 */
export const CoinLogo = ({ symbol, size = 32, className, style, ...rest }: CoinLogoProps) => {
  const pixels = `${size}px`;
  return (
    <span {...rest} className={cx(styles.coin, className)} style={{ height: pixels, ...style }}>
      <Drawing
        url={COINS[symbol]}
        width={pixels}
        height={pixels}
        className={styles.drawing}
        style={{ height: pixels, lineHeight: pixels }}
      />
    </span>
  );
};
