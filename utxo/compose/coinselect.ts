import * as selection from '../coinselect/index.ts';
import type { CoinSelectInput, CoinSelectOutput } from '../coinselect/types.ts';
import type { Network } from '../networks.ts';
import { convertInputs, convertOutputs } from './convert.ts';
import type { ComposeOutput, ComposeUtxo } from './types.ts';

export interface Selection {
  type: 'true';
  inputs: CoinSelectInput[];
  outputs: CoinSelectOutput[];
  fee: number;
  feePerByte: number;
  bytes: number;
  max?: string;
  totalSpent: string;
}

/** Chooses the inputs of a request and sums up what the payment costs. */
export function coinselect(
  txType: string,
  utxos: ComposeUtxo[],
  rOutputs: ComposeOutput[],
  height: number | undefined,
  feeRate: number,
  countMax: boolean,
  countMaxId: number,
  dustThreshold: number | undefined,
  network: Network,
  baseFee?: number,
  floorBaseFee?: boolean,
  dustOutputFee?: number,
  skipUtxoSelection?: boolean,
  skipPermutation?: boolean,
): Selection | { type: 'false' } {
  const options = { txType, dustThreshold, baseFee, floorBaseFee, dustOutputFee, skipPermutation };
  const everything = skipUtxoSelection == null ? selection.coinselect : selection.finalize;
  const algorithm = countMax ? selection.split : everything;
  const result = algorithm(
    convertInputs(utxos, height, txType),
    convertOutputs(rOutputs, network, txType),
    feeRate,
    options,
  );
  if (!result.inputs) return { type: 'false' };

  const { inputs, outputs, fee } = result;
  const bytes = selection.transactionBytes(inputs, outputs);
  // The change stands behind the requested outputs.
  const spent = selection.sumOrNaN(outputs.slice(0, rOutputs.length), true) + BigInt(fee);
  return {
    type: 'true',
    inputs,
    outputs,
    fee,
    feePerByte: fee / bytes,
    bytes,
    max: countMax ? outputs[countMaxId]?.value : undefined,
    totalSpent: spent.toString(),
  };
}
