/*
 * Sets a sign before a formatted amount and wraps both in one placeholder. The amount's own
 * placeholder is turned off, so the pair is hidden once and as a whole, without a second layer
 * inside.
 */
import { cx } from '@orvel/components';
import { FormattedCryptoAmount } from '../common/FormattedCryptoAmount.tsx';
import { HiddenPlaceholder } from '../common/HiddenPlaceholder.tsx';
import { Sign } from '../common/Sign.tsx';
import styles from './SignedAmount.module.css';

interface Props {
  sign?: 'pos' | 'neg';
  value: string;
  symbol?: string;
  className?: string;
}

/** An amount with its direction, which discreet mode blurs too. */
export const SignedAmount = ({ sign, value, symbol, className }: Props) => (
  <HiddenPlaceholder className={cx(styles.amount, className)}>
    <Sign value={sign} />
    <FormattedCryptoAmount value={value} symbol={symbol} disableHiddenPlaceholder className={styles.value} />
  </HiddenPlaceholder>
);
