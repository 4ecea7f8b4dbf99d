import type { AccountTransaction } from '@orvel/connect';
import { BigNumber } from 'bignumber.js';
import { Decimal } from '../amount/Decimal.ts';
import { amountToBaseUnits } from '../amount/formatAmount.ts';

/**
 * The fee per byte in whole base units: per virtual byte, like the rate that the sender chose.
 *
 * @param decimals of the network, when the fee is in its unit
 */
export const txFeeRate = (
  {
    fee,
    details,
  }: Pick<AccountTransaction, 'fee'> & { details: Pick<AccountTransaction['details'], 'size' | 'vsize'> },
  decimals?: number,
): string => {
  // The indexer may not have sent the transaction's bytes.
  if (!details.size) return '0';
  const baseFee = decimals === undefined ? fee : amountToBaseUnits(fee, decimals);
  return new Decimal(baseFee).div(details.vsize ?? details.size).toFixed(0, BigNumber.ROUND_CEIL);
};
