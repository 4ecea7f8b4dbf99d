/*
 * Translates utxos and requested outputs into the records that the selection works on, with each
 * weight worked out once in advance. Outputs without an address are measured by the script of the
 * account's own type, so an incomplete request can still be priced.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { toOutputScript } from '../address.ts';
import { INPUT_SCRIPT_LENGTH, inputWeight, OUTPUT_SCRIPT_LENGTH, outputWeight } from '../coinselect/index.ts';
import type { CoinSelectInput, CoinSelectOutput } from '../coinselect/types.ts';
import { pushDataSize } from '../integers.ts';
import type { Network } from '../networks.ts';
import type { ComposeOutput, ComposeUtxo } from './types.ts';

/** A server can know a transaction's block before it announces that block: never less than none. */
const getConfirmations = (chainHeight: number, height = 0): number =>
  height > 0 ? Math.max(1 + chainHeight - height, 0) : 0;

/**
 * `i` must stay the position in `utxos`: the selection may drop or reorder records, and
 * `createTransaction` finds the utxo again by it.
 */
export function convertInputs(utxos: ComposeUtxo[], height = 0, txType = 'p2pkh'): CoinSelectInput[] {
  const script = { length: INPUT_SCRIPT_LENGTH[txType]! };
  // All inputs share one type and so one weight: for p2wpkh 160 + 4 + 1 + 107 = 272, or 68 bytes.
  const weight = inputWeight({ type: txType, script });
  return utxos.map((utxo, i) => ({
    type: txType,
    i,
    script,
    value: utxo.value,
    own: utxo.own,
    coinbase: utxo.coinbase,
    confirmations: getConfirmations(height, utxo.height),
    required: utxo.required,
    weight,
  }));
}

export const getScriptFromAddress = (address: string, network: Network): { length: number } => ({
  length: toOutputScript(address, network).length,
});

function convertOutput(output: ComposeOutput, network: Network, txType: string): CoinSelectOutput {
  const ownScript = { length: OUTPUT_SCRIPT_LENGTH[txType]! };
  switch (output.type) {
    case 'complete':
      return { value: output.amount, script: getScriptFromAddress(output.address, network) };
    case 'noaddress':
      return { value: output.amount, script: ownScript };
    case 'opreturn': {
      const { length } = hexToBytes(output.dataHex);
      // Opcode, push prefix and data: 4 bytes of data make a script of 1 + 1 + 4 = 6.
      return { value: '0', script: { length: 1 + pushDataSize(length) + length } };
    }
    // The value is left out on purpose, as `split` gives the remainder to outputs without one.
    case 'send-max':
      return { script: getScriptFromAddress(output.address, network) };
    case 'send-max-noaddress':
      return { script: ownScript };
    default:
      throw new Error('WRONG-OUTPUT-TYPE');
  }
}

export const convertOutputs = (
  outputs: ComposeOutput[],
  network: Network,
  txType = 'p2pkh',
): CoinSelectOutput[] =>
  outputs.map((output) => {
    const converted = convertOutput(output, network, txType);
    return { ...converted, weight: outputWeight(converted) };
  });
