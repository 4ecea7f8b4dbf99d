/*
 * Prepares transaction inputs for the device, from two sources: those a host supplies, which are
 * checked and then completed with missing amounts, and those the composer picked, which are
 * converted. The functions for host inputs change the objects they are given.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { bufferutils, type ComposedInput } from '@orvel/utxo';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import { hdnodeUtils, pathUtils } from '../../../utils/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import type { RefTransaction, TxInputType } from './types.ts';

/** Checks what a host gives, and writes paths and keys as the device expects them. */
export const validateBrenikInputs = (inputs: TxInputType[], { network }: BitcoinCoinInfo): TxInputType[] => {
  for (const input of inputs) {
    hdnodeUtils.convertMultisigPubKey(network, pathUtils.fixPath(input));
    // The path has to be settled before the parameters are checked, since it decides whether
    // `amount` is obligatory: a segwit path demands it, others may leave it out.
    input.address_n = pathUtils.validatePath(input.address_n);
    validateParams(input, [
      { name: 'prev_hash', type: 'string', obligatory: true },
      { name: 'prev_index', type: 'number', obligatory: true },
      { name: 'script_type', type: 'string' },
      { name: 'amount', type: 'amount', obligatory: pathUtils.isSegwitPath(input.address_n) },
      { name: 'sequence', type: 'number' },
      { name: 'multisig', type: 'object' },
    ]);
  }
  return inputs;
};

/** The device needs every amount: those that the host left out stand in the previous transactions. */
export const enhanceBrenikInputs = (inputs: TxInputType[], refTxs: RefTransaction[]): void => {
  for (const input of inputs) {
    if (input.amount) continue;
    console.warn('BrenikConnect.singTransaction deprecation: missing input amount.');
    const id = input.prev_hash.toLowerCase();
    const previous = refTxs.find(({ hash }) => hash.toLowerCase() === id);
    const spent = previous?.bin_outputs?.[input.prev_index];
    // When the previous transaction is not in the list, or has no such output, the amount stays
    // absent and no error is raised.
    if (spent) input.amount = String(spent.amount);
  }
};

/**
 * A raw transaction holds the hash in the reverse of the byte order in which ids are written,
 * hence the reversal.
 */
export const inputToBrenik = (
  { hash, index, path, amount }: ComposedInput,
  sequence: number,
): TxInputType => ({
  address_n: path,
  prev_index: index,
  prev_hash: bytesToHex(bufferutils.reverseBuffer(hash)),
  script_type: pathUtils.getScriptType(path),
  amount,
  sequence,
});
