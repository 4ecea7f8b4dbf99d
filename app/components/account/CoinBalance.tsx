import { formatCoinBalance } from '../../utils/amount/formatCoinBalance.ts';
import { HiddenPlaceholder } from '../common/HiddenPlaceholder.tsx';
import styles from './CoinBalance.module.css';

/** A balance in at most nine digits. */
export const CoinBalance = ({ value, symbol }: { value: string; symbol: string }) => (
  <HiddenPlaceholder className={styles.balance}>
    <span data-test={`@wallet/coin-balance/value-${symbol}`}>{formatCoinBalance(value)}</span>
    <span>{symbol.toUpperCase()}</span>
  </HiddenPlaceholder>
);
