import { bignumberOrNaN } from './numbers.ts';
import {
  INPUT_SCRIPT_LENGTH,
  inputBytes,
  OUTPUT_SCRIPT_LENGTH,
  type SizedInput,
  type SizedOutput,
  transactionBytes,
} from './sizes.ts';
import type { CoinSelectInput, CoinSelectOptions, CoinSelectOutput } from './types.ts';

/** The fee in base units for a transaction of this size. */
export function getFee(
  feeRate: number,
  bytes: number,
  options: Partial<CoinSelectOptions> = {},
  outputs: CoinSelectOutput[] = [],
): number {
  const { baseFee, baseRate = 0, floorBaseFee, dustOutputFee, dustThreshold } = options;
  let fee = feeRate * bytes;
  if (baseFee) {
    fee = floorBaseFee
      ? baseFee * Math.floor((baseFee + fee) / baseFee)
      : Math.max(fee, baseFee + (feeRate - baseRate) * bytes);
  }
  if (!dustOutputFee || !dustThreshold) return fee;
  const dust = outputs.filter(({ value }) => {
    const amount = bignumberOrNaN(value);
    return amount !== undefined && amount < dustThreshold;
  });
  return fee + dust.length * dustOutputFee;
}

/** One input and one output of an account type, the yardstick for costs of change. */
export const typicalInput = (txType: string): SizedInput => ({
  type: txType,
  script: { length: INPUT_SCRIPT_LENGTH[txType]! },
});

export const typicalOutput = (txType: string): SizedOutput => ({
  script: { length: OUTPUT_SCRIPT_LENGTH[txType]! },
});

/** An output must be worth more than this: than the coin's limit, and than the fee to spend it. */
export function dustThreshold(
  feeRate: number,
  { txType, dustThreshold: limit = 0 }: Pick<CoinSelectOptions, 'txType' | 'dustThreshold'>,
): number {
  return Math.max(limit, feeRate * transactionBytes([typicalInput(txType)], [typicalOutput(txType)]));
}

/** What an input adds to a transaction after paying for itself. */
export const utxoScore = (input: CoinSelectInput, feeRate: number): bigint =>
  bignumberOrNaN(input.value, true) - BigInt(feeRate * inputBytes(input));
