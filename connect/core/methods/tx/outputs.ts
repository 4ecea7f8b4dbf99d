/*
 * Checks and converts transaction outputs at three stages. Outputs that a host has fully specified
 * are checked in place for the device, while payments still to be composed are checked and rebuilt
 * as composer requests. Once composing is done, its outputs are translated into the form that the
 * device takes. Each function throws on the first output it cannot accept.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import type { ComposedOutput, ComposeOutput } from '@orvel/utxo';
import { ERRORS } from '../../../constants/index.ts';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import { addressUtils, hdnodeUtils, pathUtils } from '../../../utils/index.ts';
import { type ParamSchemaEntry, validateParams } from '../../../utils/validateParams.ts';
import type { TxOutputType } from './types.ts';

/** A payment as hosts ask for it; one without a known type goes to an address. */
export type RequestedOutput =
  | { type?: 'external' | 'complete'; address: string; amount: string }
  | { type: 'noaddress'; amount: string }
  | { type: 'opreturn'; dataHex?: string }
  | { type: 'send-max'; address: string }
  | { type: 'send-max-noaddress' };

/** Composing would take a negative amount for an open one, and give it a share of all that is left. */
const refuseNegative = (amount?: string) => {
  // An absent amount passes, since it is up to the parameter check whether one is needed.
  if (amount?.startsWith('-')) throw ERRORS.invalidParameter(`Parameter "amount" is negative: ${amount}.`);
};

/** Checks what a host gives, and writes paths and keys as the device expects them. */
export const validateBrenikOutputs = (outputs: TxOutputType[], coinInfo: BitcoinCoinInfo): TxOutputType[] => {
  for (const output of outputs) {
    hdnodeUtils.convertMultisigPubKey(coinInfo.network, pathUtils.fixPath(output));
    // Own properties are tested, not their values, so a field that is present but undefined counts
    // as given too.
    if (Object.hasOwn(output, 'address_n') && Object.hasOwn(output, 'address')) {
      throw ERRORS.invalidParameter('Cannot use address and address_n in one output');
    }
    validateParams(output, [
      { name: 'address_n', type: 'array' },
      { name: 'address', type: 'string' },
      { name: 'amount', type: 'amount' },
      { name: 'op_return_data', type: 'string' },
      { name: 'multisig', type: 'object' },
    ]);
    const { address, address_n, amount, script_type } = output;
    refuseNegative(amount);
    if (address_n) {
      const expected = pathUtils.getOutputScriptType(address_n);
      // A missing `script_type` is refused as well, because undefined never equals the type that
      // follows from the path.
      if (script_type !== expected) {
        throw ERRORS.invalidParameter(`Output change script_type should be set to ${expected}`);
      }
    }
    // Outputs without an address, such as those with a path or with data, skip this check.
    if (address !== undefined && !addressUtils.isValidAddress(address, coinInfo)) {
      throw ERRORS.invalidParameter(`Invalid ${coinInfo.label} output address ${address}`);
    }
  }
  return outputs;
};

const AMOUNT: ParamSchemaEntry = { name: 'amount', type: 'amount', obligatory: true };
const ADDRESS: ParamSchemaEntry = { name: 'address', type: 'string', obligatory: true };

/**
 * Builds a fresh object for each kind of payment, so extra fields from the host do not reach the
 * composer. Parameters are checked before the address, which means the address check sees a value
 * that has passed as a string. The send-max kinds carry no amount, as composing works it out.
 */
export const validateHDOutput = (output: RequestedOutput, coinInfo: BitcoinCoinInfo): ComposeOutput => {
  const checkAddress = (address: string) => {
    if (!addressUtils.isValidAddress(address, coinInfo)) {
      throw ERRORS.invalidParameter(`Invalid ${coinInfo.label} output address format`);
    }
  };
  switch (output.type) {
    case 'opreturn':
      validateParams(output, [{ name: 'dataHex', type: 'string' }]);
      return { type: 'opreturn', dataHex: output.dataHex ?? '' };
    case 'send-max':
      validateParams(output, [ADDRESS]);
      checkAddress(output.address);
      return { type: 'send-max', address: output.address };
    case 'noaddress':
      validateParams(output, [AMOUNT]);
      refuseNegative(output.amount);
      return { type: 'noaddress', amount: output.amount };
    case 'send-max-noaddress':
      return { type: 'send-max-noaddress' };
    // Takes 'external', 'complete' and an absent type alike; any other type also lands here and
    // must have an address and an amount.
    default:
      validateParams(output, [AMOUNT, ADDRESS]);
      refuseNegative(output.amount);
      checkAddress(output.address);
      return { type: 'complete', address: output.address, amount: output.amount };
  }
};

/** A composed output: to an address, back to the account, or with data. */
export const outputToBrenik = (output: ComposedOutput): TxOutputType => {
  // The members of the union have different fields, so the output is read as if all were optional
  // and its kind is told by what is present.
  const {
    address,
    path,
    value,
    opReturnData,
  }: Partial<Record<string, unknown>> & {
    path?: number[];
    value?: string;
    opReturnData?: Uint8Array;
  } = output;
  // An empty byte array still counts as data here, since objects are truthy; only an absent field
  // moves on to the next checks.
  if (opReturnData) {
    // Nobody could ever spend it.
    if (value) throw ERRORS.invalidParameter('opReturn output should not contains value');
    return { amount: '0', op_return_data: bytesToHex(opReturnData), script_type: 'PAYTOOPRETURN' };
  }
  if (!address && !path) throw ERRORS.invalidParameter('Both address and path of an output cannot be null.');
  // The path is looked at before the address, so an output that has both is described as one of
  // the account's own, with a script type taken from the path.
  if (path) return { address_n: path, amount: value, script_type: pathUtils.getOutputScriptType(path) };
  if (typeof address !== 'string')
    throw ERRORS.invalidParameter('Wrong output address type, should be string');
  return { address, amount: value, script_type: 'PAYTOADDRESS' };
};
