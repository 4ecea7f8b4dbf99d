import { getFee } from './fees.ts';
import { finalize } from './finalize.ts';
import { bignumberOrNaN, sumOrNaN, uintOrNaN } from './numbers.ts';
import { inputBytes, transactionBytes } from './sizes.ts';
import type { Algorithm } from './types.ts';

/** Takes inputs in order until they cover the outputs and the fee, the required ones first. */
export const accumulative: Algorithm = (inputs, outputs, feeRate, options) => {
  if (uintOrNaN(feeRate) === undefined) return { fee: 0 };
  const chosen = inputs.filter(({ required }) => required);
  if (chosen.length > 0) {
    const result = finalize(chosen, outputs, feeRate, options);
    if (result.inputs) return result;
  }

  const outputSum = sumOrNaN(outputs);
  let inputSum = sumOrNaN(chosen, true);
  let bytes = chosen.reduce(
    (sum, input) => sum + inputBytes(input),
    transactionBytes([], outputs, options.extraBytes),
  );
  let fee = getFee(feeRate, bytes, options, outputs);
  let shortfall = 0;
  for (const input of inputs) {
    if (input.required) continue;
    const size = inputBytes(input);
    const value = bignumberOrNaN(input.value);
    fee = getFee(feeRate, bytes + size, options, outputs);
    if (value === undefined || value < feeRate * size) continue;

    chosen.push(input);
    bytes += size;
    inputSum += value;
    if (outputSum !== undefined && inputSum - outputSum < fee + shortfall) continue;
    const result = finalize(chosen, outputs, feeRate, options);
    if (result.inputs || outputSum === undefined) return result;
    // The parts, rounded one by one, can be smaller than the whole. Further inputs have to make up for it.
    shortfall = result.fee - fee;
  }
  // The same roundings can also ask for more than the whole needs.
  const result = finalize(chosen, outputs, feeRate, options);
  return result.inputs ? result : { fee };
};
