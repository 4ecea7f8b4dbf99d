/*
 * Shows an amount as it is given, without rounding or grouping, and joins the symbol to it by a
 * no-break space. Without a symbol, that space is left out too.
 */
import styles from './FormattedCryptoAmount.module.css';

interface FormattedCryptoAmountProps {
  /** A finished text, in the unit of the symbol. */
  value: string;
  symbol?: string;
  className?: string;
}

export const FormattedCryptoAmount = ({ value, symbol, className = '' }: FormattedCryptoAmountProps) => (
  <span className={`${styles.amount} ${className}`}>
    <span className={styles.value}>{value}</span>
    {symbol && (
      <span className={styles.unit}>
        {'\u00A0'}
        <span className={styles.symbol}>{symbol}</span>
      </span>
    )}
  </span>
);
