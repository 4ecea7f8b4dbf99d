import { BigNumber } from 'bignumber.js';
import type { FiatRates } from '../../state/wallet/FiatState.ts';
import { Decimal } from './Decimal.ts';

type Convert = (amount: BigNumber, rate: number) => BigNumber;

const convert = (
  amount: string | number,
  currency: string,
  rates: FiatRates | undefined,
  decimals: number | undefined,
  by: Convert,
): string | null => {
  const rate = rates?.[currency];
  if (!rate) return null;
  const value = by(new Decimal(typeof amount === 'string' ? amount.replace(',', '.') : amount), rate);
  if (!value.isFinite()) return null;
  return decimals === undefined ? value.toFixed() : value.toFixed(decimals, BigNumber.ROUND_HALF_UP);
};

/**
 * What an amount is worth, or null when that can't be told. A comma counts as the decimal point.
 *
 * @param decimals how many are written; -1 for all that there are
 */
export const toFiatCurrency = (
  amount: string | number,
  currency: string,
  rates: FiatRates | undefined,
  decimals = 2,
): string | null =>
  convert(amount, currency, rates, decimals < 0 ? undefined : decimals, (value, rate) => value.times(rate));

/** The amount that is worth so much. */
export const fromFiatCurrency = (
  fiatAmount: string | number,
  currency: string,
  rates: FiatRates | undefined,
  decimals?: number,
): string | null => convert(fiatAmount, currency, rates, decimals, (value, rate) => value.div(rate));
