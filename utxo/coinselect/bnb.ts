import { typicalInput, typicalOutput, utxoScore } from './fees.ts';
import { finalize } from './finalize.ts';
import { bignumberOrNaN, sumOrNaN, uintOrNaN } from './numbers.ts';
import { inputBytes, outputBytes, transactionBytes } from './sizes.ts';
import type { Algorithm } from './types.ts';

const MAX_STEPS = 1_000_000;

/** The search adds up to twice its upper bound in plain numbers, many times faster than in big integers. */
const MAX_BOUND = Math.floor(Number.MAX_SAFE_INTEGER / 2);

/**
 * Looks for values that sum to between `target` and `bound`, depth first and trying each value before going
 * without it. The values are positive and in descending order.
 */
function search(values: number[], target: number, bound: number): boolean[] | undefined {
  // What all values from a position on can still add, as far as it matters
  const remaining = new Array<number>(values.length + 1).fill(0);
  for (let i = values.length - 1; i >= 0; i--) remaining[i] = Math.min(remaining[i + 1]! + values[i]!, bound);

  const included = new Array<boolean>(values.length).fill(false);
  let selected = 0;
  let depth = 0;
  for (let step = 0; step < MAX_STEPS; step++) {
    if (selected >= target && selected <= bound) return included;
    if (selected < target && remaining[depth]! >= target - selected) {
      included[depth] = true;
      selected += values[depth]!;
    } else {
      // Back to the last value that was included, and on without it
      do depth--;
      while (depth >= 0 && !included[depth]);
      if (depth < 0) return undefined;
      included[depth] = false;
      selected -= values[depth]!;
    }
    depth++;
  }
  return undefined;
}

/**
 * Branch and bound: looks for inputs that pay outputs and fee so closely that change would cost more than it
 * is worth. `factor` is the share of the cost of change that may be given away.
 */
export const bnb =
  (factor: number): Algorithm =>
  (inputs, outputs, feeRate, options) => {
    const outputSum = sumOrNaN(outputs);
    const isPossible = uintOrNaN(feeRate) !== undefined && !options.baseFee && outputSum !== undefined;
    if (!isPossible || inputs.some(({ required }) => required)) return { fee: 0 };

    const { txType } = options;
    const changeBytes = inputBytes(typicalInput(txType)) + outputBytes(typicalOutput(txType));
    const target = outputSum + BigInt(feeRate * transactionBytes([], outputs, options.extraBytes));
    const bound = target + BigInt(Math.floor(feeRate * changeBytes * factor));
    if (bound > MAX_BOUND) return { fee: 0 };

    const candidates = inputs
      .filter(({ value }) => bignumberOrNaN(value) !== undefined)
      .map((input) => ({ input, score: utxoScore(input, feeRate) }))
      // What is worth more than the bound by itself can be in no solution.
      .filter(({ score }) => score > 0n && score <= bound)
      .map(({ input, score }) => ({ input, value: Number(score) }))
      .sort((a, b) => b.value - a.value || a.input.i - b.input.i);
    const included = search(
      candidates.map(({ value }) => value),
      Number(target),
      Number(bound),
    );
    if (!included) return { fee: 0 };
    const chosen = candidates.filter((_, position) => included[position]).map(({ input }) => input);
    return finalize(chosen, outputs, feeRate, options);
  };
