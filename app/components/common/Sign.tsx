/*
 * Prints the plus or minus sign that goes with an amount, judged from a word or from the number
 * itself.
 */
import { cx } from '@orvel/components';
import { Decimal } from '../../utils/amount/Decimal.ts';
import styles from './Sign.module.css';

interface SignProps {
  /** "pos", "neg" or an amount. */
  value?: string | number | null;
  /** Only keeps a sign's room, so that amounts line up. */
  placeholderOnly?: boolean;
  showMinusSign?: boolean;
  grayscale?: boolean;
  grayscaleColor?: string;
}

export const Sign = ({
  value,
  placeholderOnly,
  showMinusSign = true,
  grayscale,
  grayscaleColor = 'var(--TYPE_DARK_GREY)',
}: SignProps) => {
  // A missing value gets no room either, even with `placeholderOnly`.
  if (value === undefined || value === null) return null;
  if (placeholderOnly) return <span className={cx(styles.sign, styles.placeholder)}>+</span>;
  // Zero counts as positive, so "0" gives a plus. The two words are settled before `Decimal` would
  // have to parse them.
  const isPositive = value === 'pos' || (value !== 'neg' && new Decimal(value).gte(0));
  if (!isPositive && !showMinusSign) return null;
  return (
    <span
      className={cx(styles.sign, isPositive ? styles.plus : styles.minus)}
      style={grayscale ? { color: grayscaleColor } : undefined}
    >
      {isPositive ? '+' : '–'}
    </span>
  );
};
