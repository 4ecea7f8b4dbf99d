import { cx } from '@orvel/components';
import styles from './FormattedCryptoAmount.module.css';
import { HiddenPlaceholder } from './HiddenPlaceholder.tsx';

interface Props {
  /** A finished text, in the unit of the symbol. */
  value: string;
  symbol?: string;
  /** Readable in discreet mode too. */
  disableHiddenPlaceholder?: boolean;
  className?: string;
}

export const FormattedCryptoAmount = ({ value, symbol, disableHiddenPlaceholder, className }: Props) => {
  // The start of a contract keeps its small letters.
  const [name, contract] = symbol?.split(' (') ?? [];
  const Wrapper = disableHiddenPlaceholder ? 'span' : HiddenPlaceholder;
  return (
    <Wrapper className={cx(styles.amount, className)}>
      <span className={styles.value}>{value}</span>
      {symbol && (
        <span className={styles.unit}>
          {'\u00A0'}
          <span className={styles.symbol}>{name}</span>
          {contract && ` (${contract}`}
        </span>
      )}
    </Wrapper>
  );
};
