import type { BigNumber } from 'bignumber.js';
import { Decimal } from './Decimal.ts';

const shift = (amount: BigNumber.Value, places: number) => {
  const value = new Decimal(amount);
  return value.isFinite() ? value.shiftedBy(places).toFixed() : '-1';
};

/** Base units in the unit that is shown, or "-1" for what is no number. */
export const formatAmount = (amount: BigNumber.Value, decimals: number): string => shift(amount, -decimals);

/** The way back. */
export const amountToBaseUnits = (amount: BigNumber.Value, decimals: number): string =>
  shift(amount, decimals);
