import { dustThreshold, getFee, typicalOutput } from './fees.ts';
import { sumOrNaN, uintOrNaN } from './numbers.ts';
import { outputBytes, transactionBytes } from './sizes.ts';
import type { Algorithm } from './types.ts';

/** Prices the chosen inputs and returns what remains as change, unless it would be dust. */
export const finalize: Algorithm = (inputs, outputs, feeRate, options) => {
  // Without this check a broken fee rate would make every comparison below fail and all change a fee.
  if (uintOrNaN(feeRate) === undefined) return { fee: 0 };
  const bytes = transactionBytes(inputs, outputs, options.extraBytes);
  const change = typicalOutput(options.txType);
  const fee = getFee(feeRate, bytes, options, outputs);
  const inputSum = sumOrNaN(inputs);
  const outputSum = sumOrNaN(outputs);
  if (inputs.length === 0 || inputSum === undefined || outputSum === undefined) return { fee };
  if (!(inputSum - outputSum >= fee)) return { fee };

  const excess = inputSum - outputSum;
  const feeWithChange = getFee(feeRate, bytes + outputBytes(change), options, outputs);
  const remainder = excess - BigInt(feeWithChange);
  const hasChange = remainder > dustThreshold(feeRate, options);
  return {
    inputs,
    outputs: [
      ...outputs.map((output) => ({ ...output })),
      ...(hasChange ? [{ ...change, value: remainder.toString() }] : []),
    ],
    fee: hasChange ? feeWithChange : Number(excess),
  };
};
