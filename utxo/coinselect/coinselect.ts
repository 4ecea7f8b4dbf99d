import { accumulative } from './accumulative.ts';
import { bnb } from './bnb.ts';
import { utxoScore } from './fees.ts';
import { uintOrNaN } from './numbers.ts';
import { tryConfirmed } from './tryConfirmed.ts';
import type { Algorithm, CoinSelectInput } from './types.ts';

/** Puts the input that adds most after paying for itself first. */
export function sortByScore(feeRate: number): (a: CoinSelectInput, b: CoinSelectInput) => number {
  const scores = new Map<CoinSelectInput, bigint>();
  const scoreOf = (input: CoinSelectInput): bigint => {
    let score = scores.get(input);
    if (score === undefined) {
      score = utxoScore(input, feeRate);
      scores.set(input, score);
    }
    return score;
  };
  return (a, b) => {
    const scoreA = scoreOf(a);
    const scoreB = scoreOf(b);
    if (scoreA === scoreB) return a.i - b.i;
    return scoreA > scoreB ? -1 : 1;
  };
}

/** The answer of the first algorithm that finds one. */
export const anyOf =
  (algorithms: Algorithm[]): Algorithm =>
  (inputs, outputs, feeRate, options) => {
    let result: ReturnType<Algorithm> = { fee: 0 };
    for (const algorithm of algorithms) {
      result = algorithm(inputs, outputs, feeRate, options);
      if (result.inputs) break;
    }
    return result;
  };

/** Chooses inputs for a payment: such that need no change if there are any, else as few as possible. */
export const coinselect: Algorithm = (inputs, outputs, feeRate, options) => {
  if (uintOrNaN(feeRate) === undefined) return { fee: 0 };
  if (!options.skipPermutation) inputs.sort(sortByScore(feeRate));
  const algorithm = tryConfirmed(anyOf([bnb(0.5), accumulative]), options);
  return algorithm(inputs, outputs, feeRate, options);
};
