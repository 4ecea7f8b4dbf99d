import { dustThreshold, getFee, utxoScore } from './fees.ts';
import { finalize } from './finalize.ts';
import { bignumberOrNaN, sumOrNaN, uintOrNaN } from './numbers.ts';
import { transactionBytes } from './sizes.ts';
import { COINBASE_MATURITY, filterCoinbase } from './tryConfirmed.ts';
import type { Algorithm } from './types.ts';

/** Spends everything, and shares what remains among the outputs that have no value of their own. */
export const split: Algorithm = (inputs, outputs, feeRate, options) => {
  if (uintOrNaN(feeRate) === undefined) return { fee: 0 };
  const isReplacement = inputs.some(({ required }) => required);
  const mature = filterCoinbase(inputs, options.coinbase || COINBASE_MATURITY).filter(
    // The receivers of a replacement have no say in what it adds: nothing that costs more than it holds.
    (input) => !isReplacement || input.required || utxoScore(input, feeRate) > 0n,
  );
  const fee = getFee(feeRate, transactionBytes(mature, outputs, options.extraBytes), options, outputs);
  const inputSum = sumOrNaN(mature);
  if (outputs.length === 0 || inputSum === undefined) return { fee };

  const available = inputSum - sumOrNaN(outputs, true);
  if (!(available >= fee)) return { fee };
  const remainder = available - BigInt(fee);
  const isOpen = ({ value }: { value?: string }) => bignumberOrNaN(value) === undefined;
  const count = outputs.filter(isOpen).length;
  if (remainder === 0n || count === 0) return finalize(mature, outputs, feeRate, options);

  const share = remainder / BigInt(count);
  if (share <= dustThreshold(feeRate, options)) return { fee };
  const shared = outputs.map((output) => (isOpen(output) ? { ...output, value: share.toString() } : output));
  return finalize(mature, shared, feeRate, options);
};
