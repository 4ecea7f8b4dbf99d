/*
 * Builds the unsigned transaction from what the selection chose. Inputs are traced back to their
 * utxos by `i`, and outputs are matched with the request by position; one without a counterpart
 * there is the change. Scripts are made only to sort by and are dropped at the end, while the
 * permutation keeps each output's former place.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { toOutputScript } from '../address.ts';
import { type Bytes, compareBytes } from '../bytes.ts';
import { bignumberOrNaN } from '../coinselect/index.ts';
import type { CoinSelectInput, CoinSelectOutput } from '../coinselect/types.ts';
import { reverseBuffer } from '../integers.ts';
import type { Network } from '../networks.ts';
import { embed } from '../payments/index.ts';
import { Permutation } from './Permutation.ts';
import type { CompleteOutput, ComposedOutput, ComposedTransaction, ComposeUtxo } from './types.ts';

interface ScriptedOutput {
  output: ComposedOutput;
  script: Bytes;
}

/**
 * Data outputs have no value and count as zero, so they sort before every payment.
 */
const amountOf = ({ output }: ScriptedOutput): bigint => bignumberOrNaN(output.value, true);

/** The order of BIP69: by amount, then by script. */
function compareOutputs(a: ScriptedOutput, b: ScriptedOutput): number {
  // Amounts are compared as big integers, and only the sign is returned, because `sort` expects a
  // number.
  const difference = amountOf(a) - amountOf(b);
  if (difference !== 0n) return difference < 0n ? -1 : 1;
  return compareBytes(a.script, b.script);
}

/** Turns a selection into a transaction, in the order of BIP69 unless it is to keep its own. */
export function createTransaction(
  utxos: ComposeUtxo[],
  selectedInputs: CoinSelectInput[],
  completeOutputs: CompleteOutput[],
  selectedOutputs: CoinSelectOutput[],
  basePath: number[],
  changeId: number,
  changeAddress: string,
  network: Network,
  skipPermutation?: boolean,
): ComposedTransaction {
  const spent = selectedInputs.map(({ i }) => {
    const utxo = utxos[i]!;
    return { utxo, id: hexToBytes(utxo.transactionHash) };
  });
  // Sorting uses the ids as the utxos spell them, before `reverseBuffer` turns them; equal ids are
  // ordered by output index.
  if (!skipPermutation) spent.sort((a, b) => compareBytes(a.id, b.id) || a.utxo.index - b.utxo.index);
  const inputs = spent.map(({ utxo, id }) => ({
    hash: reverseBuffer(id),
    index: utxo.index,
    path: [...basePath, ...utxo.addressPath],
    amount: utxo.value,
  }));

  const scripted = selectedOutputs.map(({ value }, position): ScriptedOutput => {
    const requested = completeOutputs[position];
    if (requested?.type === 'opreturn') {
      const opReturnData = hexToBytes(requested.dataHex);
      return { output: { opReturnData }, script: embed({ data: [opReturnData] }).output! };
    }
    return requested
      ? {
          output: { address: requested.address, value: value! },
          script: toOutputScript(requested.address, network),
        }
      : {
          output: { path: [...basePath, 1, changeId], value: value! },
          script: toOutputScript(changeAddress, network),
        };
  });
  // The sort is stable, so a comparison that is always 0 keeps the given order and yields the
  // permutation 0, 1, 2.
  const ordered = Permutation.fromFunction(scripted, skipPermutation ? () => 0 : compareOutputs);
  return { inputs, outputs: ordered.map(({ output }) => output) };
}
