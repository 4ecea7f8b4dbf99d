import { cx } from '@orvel/components';
import type { ReactNode } from 'react';
import { FiatValue } from '../common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../common/FormattedCryptoAmount.tsx';
import styles from './AmountWithFiat.module.css';

interface Props {
  value: string;
  symbol: string;
  isLarge?: boolean;
  /** In place of the fiat value. */
  note?: ReactNode;
}

/** What a payment costs. Nobody should sign a blurred amount, so discreet mode leaves it readable. */
export const AmountWithFiat = ({ value, symbol, isLarge, note }: Props) => (
  <div className={styles.amounts}>
    <FormattedCryptoAmount
      disableHiddenPlaceholder
      className={cx(styles.amount, isLarge && styles.large)}
      value={value}
      symbol={symbol}
    />
    <span className={styles.note}>
      {note ?? <FiatValue disableHiddenPlaceholder amount={value} symbol={symbol} />}
    </span>
  </div>
);
