/*
 * Turns a transaction into bytes for each coin's format. The head, inputs, outputs and tail are
 * separate functions, so that a caller can write a transaction piece by piece;
 * serializeWithoutWitness joins them in order for ids and for signature hashes. The format decides
 * which fields appear and how wide they are, and optional fields that a format needs count as 0
 * when absent.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import { reversed, u8, u16, u32, u64, varint, withLength } from '../bytes.ts';
import { type Coin, coinHash } from './coins.ts';

export interface TxInput {
  /** The previous transaction's id, in the byte order of the chain. */
  hash: Uint8Array;
  index: number;
  script: Uint8Array;
  sequence: number;
  decredTree?: number;
}

/**
 * The amount is a bigint, as 64-bit values can exceed what a number holds exactly.
 */
export interface TxOutput {
  amount: bigint;
  script: Uint8Array;
  decredVersion?: number;
}

export interface Transaction {
  version: number;
  lockTime: number;
  inputs: TxInput[];
  outputs: TxOutput[];
  timestamp?: number;
  expiry?: number;
  versionGroupId?: number;
  branchId?: number;
  /** What follows the common fields: a Dash payload, Zcash's shielded parts. */
  extraData: Uint8Array;
}

/** Everything before the first input. Decred marks a transaction without its witness part. */
export const serializeHead = (coin: Coin, tx: Transaction, withWitness: boolean): Uint8Array => {
  const count = varint(tx.inputs.length);
  // The input count ends every form, so the inputs can follow directly.
  switch (coin.format) {
    case 'decred':
      return concatBytes(u16(tx.version), u16(withWitness ? 0 : 1), count);
    case 'peercoin':
      return concatBytes(u32(tx.version), u32(tx.timestamp ?? 0), count);
    case 'zcash':
      // From version 3 on Zcash sets the top bit and names a version group: version 4 becomes
      // 0x80000004, written as 04 00 00 80. Earlier versions have neither.
      return tx.version < 3
        ? concatBytes(u32(tx.version), count)
        : concatBytes(u32(0x80000000 + tx.version), u32(tx.versionGroupId ?? 0), count);
    default:
      // The bytes 0 and 1 are segwit's marker and flag. A parser that doesn't know them would read
      // the 0 as an empty input list, so they must stay out of the id's form.
      return concatBytes(u32(tx.version), withWitness ? Uint8Array.of(0, 1) : new Uint8Array(), count);
  }
};

/**
 * The hash is written as it stands and must already be in chain order, the reverse of how ids are
 * displayed.
 */
export const serializeOutpoint = (input: TxInput): Uint8Array => concatBytes(input.hash, u32(input.index));

/**
 * Decred writes the tree in place of the script, because its scripts belong to the witness part.
 */
export const serializeInput = (coin: Coin, input: TxInput): Uint8Array =>
  concatBytes(
    serializeOutpoint(input),
    coin.format === 'decred' ? u8(input.decredTree ?? 0) : withLength(input.script),
    u32(input.sequence),
  );

export const serializeOutput = (coin: Coin, output: TxOutput): Uint8Array =>
  concatBytes(
    u64(output.amount),
    coin.format === 'decred' ? u16(output.decredVersion ?? 0) : new Uint8Array(),
    withLength(output.script),
  );

/**
 * Must agree with serializeHead on the version from which Zcash has the newer form, or the bytes
 * after the lock time shift by four.
 */
const hasExpiry = (coin: Coin, tx: Transaction) =>
  coin.format === 'decred' || (coin.format === 'zcash' && tx.version >= 3);

/** Everything after the outputs, but for witnesses. */
export const serializeTail = (coin: Coin, tx: Transaction): Uint8Array =>
  concatBytes(u32(tx.lockTime), hasExpiry(coin, tx) ? u32(tx.expiry ?? 0) : new Uint8Array(), tx.extraData);

/** The form that the transaction's id is made of. */
export const serializeWithoutWitness = (coin: Coin, tx: Transaction): Uint8Array =>
  concatBytes(
    serializeHead(coin, tx, false),
    ...tx.inputs.map((input) => serializeInput(coin, input)),
    varint(tx.outputs.length),
    ...tx.outputs.map((output) => serializeOutput(coin, output)),
    serializeTail(coin, tx),
  );

/**
 * Reversed from chain order to the order in which ids are displayed. For Decred the id leaves out
 * the input scripts.
 */
export const transactionId = (coin: Coin, tx: Transaction): Uint8Array =>
  reversed(coinHash(coin, serializeWithoutWitness(coin, tx)));
