import { Decimal } from './Decimal.ts';

const LARGEST = 100_000_000;
const MAX_DIGITS = 9;

/** An amount in at most nine digits. It is cut, never rounded up, and "…" tells so. */
export const formatCoinBalance = (amount: string): string => {
  const value = new Decimal(amount);
  if (value.isNaN() || value.isZero()) return '0';
  if (value.gte(LARGEST)) return value.eq(LARGEST) ? '100m' : '100m+';
  const [whole = '', fraction] = value.abs().toFixed().split('.');
  if (!fraction) return value.toFixed();
  const decimals = Math.max(MAX_DIGITS - whole.length, 0);
  const cut = value.decimalPlaces(decimals, Decimal.ROUND_DOWN);
  if (cut.isInteger()) return cut.toFixed(2);
  return fraction.length > decimals ? `${cut.toFixed()}…` : cut.toFixed();
};
