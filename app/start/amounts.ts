import BigNumber from 'bignumber.js';

const DECIMALS = 8;

/** Whole coins, as people read and write them, from the smallest units; exact to the last one. */
export const formatAmount = (units: string): string => new BigNumber(units).shiftedBy(-DECIMALS).toFixed();

/** The smallest units of a typed amount, or nothing when it is no amount that can be paid. */
export const parseAmount = (text: string): string | undefined => {
  if (!/^\d{1,8}(\.\d{1,8})?$/.test(text.trim())) return undefined;
  const units = new BigNumber(text.trim()).shiftedBy(DECIMALS);
  return units.isZero() ? undefined : units.toFixed();
};
