/*
 * Turns a compose request into a priced selection: the request is converted to the selection's own
 * records, one of three algorithms picks the inputs, and the result is measured and summed up.
 * Outputs keep the positions of the request throughout, so the maximum can be read back at the
 * index that `getMax` found.
 */
import * as selection from '../coinselect/index.ts';
import type { CoinSelectInput, CoinSelectOutput } from '../coinselect/types.ts';
import { convertInputs, convertOutputs } from './convert.ts';
import { getMax } from './request.ts';
import type { ComposeRequest } from './types.ts';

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

/** What a Sapling transaction has beyond Bitcoin's: version group, expiry, value balance and three empty lists. */
const SAPLING_BYTES = 4 + 4 + 8 + 3;

/** Chooses the inputs of a request and sums up what the payment costs. */
export function coinselect(request: ComposeRequest): Selection | { type: 'false' } {
  const {
    txType = 'p2pkh',
    network,
    dustThreshold,
    baseFee,
    baseRate,
    floorBaseFee,
    dustOutputFee,
    skipPermutation,
  } = request;
  // Zero and undefined pass as no base fee; a negative or fractional one throws, and `composeTx`
  // answers with the message.
  if (baseFee && selection.uintOrNaN(baseFee) === undefined) throw new Error('INCORRECT-BASE-FEE');
  const extraBytes = network.consensusBranchId ? SAPLING_BYTES : 0;
  const max = getMax(request.outputs);
  // `false` skips the selection just as `true` does; only null or undefined leads to a real choice
  // of inputs.
  const everything = request.skipUtxoSelection == null ? selection.coinselect : selection.finalize;
  const algorithm = max.exists ? selection.split : everything;
  const result = algorithm(
    convertInputs(request.utxos, request.height, txType),
    convertOutputs(request.outputs, network, txType),
    Number.parseInt(String(request.feeRate), 10),
    { txType, dustThreshold, baseFee, baseRate, floorBaseFee, dustOutputFee, skipPermutation, extraBytes },
  );
  // A failed algorithm still reports a fee, so the missing inputs are what tells it apart.
  if (!result.inputs) return { type: 'false' };

  const { inputs, outputs, fee } = result;
  const bytes = selection.transactionBytes(inputs, outputs, extraBytes);
  // The change stands behind the requested outputs.
  const spent = selection.sumOrNaN(outputs.slice(0, request.outputs.length), true) + BigInt(fee);
  return {
    type: 'true',
    inputs,
    outputs,
    fee,
    feePerByte: fee / bytes,
    bytes,
    max: max.exists ? outputs[max.id]?.value : undefined,
    totalSpent: spent.toString(),
  };
}
