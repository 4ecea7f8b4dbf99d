/*
 * Draws a coin as a toggle button with its logo, its name and an optional label, and a check mark
 * when selected. It keeps no state: the caller passes selected and handles the click.
 */
import { CoinLogo, type CoinSymbol, cx, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ComponentProps } from 'react';
import styles from './Coin.module.css';

/**
 * Other button props, such as disabled and onClick, are passed on to the button; className is
 * added to the card's own.
 */
interface CoinProps extends ComponentProps<'button'> {
  symbol: CoinSymbol;
  name: string;
  label?: MessageId;
  selected?: boolean;
}

/** A card that switches a coin on and off. */
export const Coin = ({ symbol, name, label, selected = false, className, ...rest }: CoinProps) => (
  <button type="button" aria-pressed={selected} {...rest} className={cx(styles.coin, className)}>
    <span className={styles.logo}>
      <CoinLogo symbol={symbol} size={24} />
      {selected && (
        <span className={styles.check}>
          <Icon icon="CHECK" size={8} color="var(--TYPE_WHITE)" />
        </span>
      )}
    </span>
    <span className={styles.name}>
      {name}
      {label && (
        <span className={styles.label}>
          <Translation id={label} />
        </span>
      )}
    </span>
  </button>
);
