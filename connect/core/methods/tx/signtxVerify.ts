import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import {
  address as addresses,
  type Bytes,
  bip32,
  bufferutils,
  payments,
  script,
  Transaction,
} from '@orvel/utxo';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { failure } from './converse.ts';
import type { TxInputType, TxOutputType } from './types.ts';

type GetHDNode = (path: number[], coinInfo: BitcoinCoinInfo) => Promise<{ xpub: string }>;

/** Addresses lie two steps below their account: the last one is made here, from a key of the device. */
const ADDRESS_PATH_LENGTH = 5;

const deriveBip32Node = async (path: number[], getHDNode: GetHDNode, coinInfo: BitcoinCoinInfo) => {
  const isAddress = path.length === ADDRESS_PATH_LENGTH;
  const { xpub } = await getHDNode(isAddress ? path.slice(0, -1) : path, coinInfo);
  const node = bip32.fromBase58(xpub, coinInfo.network);
  return isAddress ? node.derive(path.at(-1)!) : node;
};

/** The data as one push, which is how devices write it: not even a single byte becomes an opcode. */
const embed = (data: Bytes): Bytes => {
  const start = 1 + bufferutils.pushDataSize(data.length);
  const output = new Uint8Array(start + data.length);
  output[0] = script.OPS.OP_RETURN!;
  bufferutils.writePushDataInt(output, data.length, 1);
  output.set(data, start);
  return output;
};

/** The script that an output has to have; nothing where the keys of others are needed to tell. */
const deriveOutputScript = async (
  getHDNode: GetHDNode,
  output: TxOutputType,
  coinInfo: BitcoinCoinInfo,
): Promise<Bytes | undefined> => {
  const { network } = coinInfo;
  if (output.multisig) return undefined;
  if (typeof output.op_return_data === 'string') return embed(hexToBytes(output.op_return_data));
  if (output.address) return addresses.toOutputScript(output.address, network);
  if (!output.address_n) throw failure('deriveOutputScript: Neither address or address_n is set');

  const scriptType = pathUtils.getOutputScriptType(output.address_n);
  const node = await deriveBip32Node(output.address_n, getHDNode, coinInfo);
  const hash = node.identifier;
  switch (scriptType) {
    case 'PAYTOADDRESS':
      return payments.p2pkh({ hash, network }).output;
    case 'PAYTOP2SHWITNESS':
      return payments.p2sh({ redeem: payments.p2wpkh({ hash, network }), network }).output;
    case 'PAYTOWITNESS':
      return payments.p2wpkh({ hash, network }).output;
    case 'PAYTOTAPROOT':
      return payments.p2tr({ pubkey: node.publicKey, network }).output;
    default:
      throw failure(`deriveOutputScript: Unknown script type ${scriptType}`);
  }
};

/** Reads a signed transaction, which has to spend what was asked and to have as many outputs. */
const readSigned = (
  name: string,
  inputs: TxInputType[],
  outputsLength: number,
  serializedTx: string,
  { network }: BitcoinCoinInfo,
) => {
  const tx = Transaction.fromHex(serializedTx, { network });
  if (tx.ins.length !== inputs.length) {
    throw failure(`${name}: Signed transaction inputs invalid length`);
  }
  if (tx.outs.length !== outputsLength) {
    throw failure(`${name}: Signed transaction outputs invalid length`);
  }
  tx.ins.forEach(({ hash, index }, i) => {
    const { prev_hash, prev_index } = inputs[i]!;
    const isRequested = bytesToHex(bufferutils.reverseBuffer(hash)) === prev_hash.toLowerCase();
    if (!isRequested || index !== prev_index) throw failure(`${name}: Input ${i} spends another output`);
  });
  return tx.outs;
};

type SignedOutput = ReturnType<typeof readSigned>[number];

const checkAmount = (name: string, i: number, amount: string | undefined, { value }: SignedOutput) => {
  if (!amount || amount === String(value)) return;
  throw failure(`${name}: Wrong output amount at output ${i}. Requested: ${amount}, signed: ${value}`);
};

const checkScript = (name: string, i: number, expected: Bytes | undefined, signed: SignedOutput) => {
  if (!expected || bytesToHex(expected) === bytesToHex(signed.script)) return;
  throw failure(`${name}: Output ${i} scripts differ`);
};

/** Makes sure that the device has signed what it was asked to sign. */
export const verifyTx = async (
  getHDNode: GetHDNode,
  inputs: TxInputType[],
  outputs: TxOutputType[],
  serializedTx: string,
  coinInfo: BitcoinCoinInfo,
): Promise<void> => {
  const signed = readSigned('verifyTx', inputs, outputs.length, serializedTx, coinInfo);
  for (const [i, output] of outputs.entries()) {
    checkAmount('verifyTx', i, output.amount, signed[i]!);
    // For no data at all, devices write the opcode with an empty push or without one.
    if (output.op_return_data === '' && bytesToHex(signed[i]!.script) === '6a') continue;
    checkScript('verifyTx', i, await deriveOutputScript(getHDNode, output, coinInfo), signed[i]!);
  }
};

/** The same for a staking ticket: its submission, its commitment to the voter's key, and its change. */
export const verifyTicketTx = async (
  getHDNode: GetHDNode,
  inputs: TxInputType[],
  outputs: TxOutputType[],
  serializedTx: string,
  coinInfo: BitcoinCoinInfo,
): Promise<void> => {
  const name = 'verifyTicketTx';
  const { network } = coinInfo;
  const signed = readSigned(name, inputs, outputs.length, serializedTx, coinInfo);
  const [submission, commitment, change] = outputs;
  if (!submission || !commitment || !change || outputs.length !== 3) {
    throw failure(`${name}: Signed transaction outputs invalid length`);
  }

  checkAmount(name, 0, submission.amount, signed[0]!);
  checkScript(name, 0, payments.sstxpkh({ address: submission.address, network }).output, signed[0]!);

  if (commitment.address) throw failure(`${name}: Output 1 should not have address.`);
  if (!commitment.address_n) throw failure(`${name}: Output 1 should have address_n.`);
  const { identifier: hash } = await deriveBip32Node(commitment.address_n, getHDNode, coinInfo);
  const expected = payments.sstxcommitment({ hash, amount: commitment.amount, network }).output;
  checkScript(name, 1, expected, signed[1]!);

  checkAmount(name, 2, change.amount, signed[2]!);
  checkScript(name, 2, payments.sstxchange({ address: change.address, network }).output, signed[2]!);
};
