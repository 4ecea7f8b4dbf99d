/*
 * Computes the digest that a key signs for one input of a transaction. signatureHash picks one of
 * five layouts by the coin's format, the transaction's version, the script kind and the fork id.
 * The layouts share the helpers that join all outpoints, sequences and outputs, and differ in
 * which of these they hash first, with which function, and in what else they add. Nothing here
 * changes the transaction or keeps state between calls.
 */
import { schnorr } from '@noble/curves/secp256k1.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { u8, u16, u32, u64, varint, withLength } from '../bytes.ts';
import { type Coin, coinHash } from './coins.ts';
import type { ScriptKind } from './script.ts';
import {
  serializeOutpoint,
  serializeOutput,
  serializeWithoutWitness,
  type Transaction,
  type TxOutput,
} from './transaction.ts';

/** What one signature covers: the input, the script that it runs, and the outputs that all inputs spend. */
export interface Signed {
  tx: Transaction;
  /**
   * In the order of tx.inputs. Taproot hashes every entry, segwit and Zcash read the amount at
   * index, and the legacy and Decred layouts use none.
   */
  spent: readonly TxOutput[];
  index: number;
  kind: ScriptKind;
  /**
   * Without a length in front; the layouts that use it add one. Taproot leaves it out.
   */
  scriptCode: Uint8Array;
}

const signsAll = 1;

/**
 * A fork id sits above the low byte, and 0x40 marks its use: without one the type is 1, fork id 0
 * gives 0x41 and fork id 79 gives 0x4f41. Compare with undefined, since 0 is a valid id.
 */
export const signatureType = (coin: Coin): number =>
  coin.forkId === undefined ? signsAll : signsAll | 0x40 | (coin.forkId << 8);

/**
 * Serializes the whole transaction again with scriptCode in the signed input and empty scripts in
 * the others, so work grows with the number of inputs for each signature. The copies leave tx as
 * it was.
 */
const legacyHash = (coin: Coin, { tx, index, scriptCode }: Signed): Uint8Array => {
  const inputs = tx.inputs.map((input, i) => ({
    ...input,
    script: i === index ? scriptCode : new Uint8Array(),
  }));
  return coinHash(
    coin,
    concatBytes(serializeWithoutWitness(coin, { ...tx, inputs }), u32(signatureType(coin))),
  );
};

const allOutpoints = (tx: Transaction) => concatBytes(...tx.inputs.map(serializeOutpoint));
const allSequences = (tx: Transaction) => concatBytes(...tx.inputs.map((input) => u32(input.sequence)));
const allOutputs = (coin: Coin, tx: Transaction) =>
  concatBytes(...tx.outputs.map((output) => serializeOutput(coin, output)));

/**
 * The part that ties a digest to one input and its amount. The index must lie within both
 * tx.inputs and spent.
 */
const spentInput = ({ tx, spent, index, scriptCode }: Signed): Uint8Array =>
  concatBytes(
    serializeOutpoint(tx.inputs[index]!),
    withLength(scriptCode),
    u64(spent[index]!.amount),
    u32(tx.inputs[index]!.sequence),
  );

/** BIP143 */
const segwitHash = (coin: Coin, signed: Signed): Uint8Array => {
  const { tx } = signed;
  // The three inner hashes are the same for every input; only spentInput varies.
  return coinHash(
    coin,
    concatBytes(
      u32(tx.version),
      coinHash(coin, allOutpoints(tx)),
      coinHash(coin, allSequences(tx)),
      spentInput(signed),
      coinHash(coin, allOutputs(coin, tx)),
      u32(tx.lockTime),
      u32(signatureType(coin)),
    ),
  );
};

/** BIP341, key path */
const taprootHash = (coin: Coin, { tx, spent, index }: Signed): Uint8Array =>
  schnorr.utils.taggedHash(
    'TapSighash',
    concatBytes(
      u16(0),
      u32(tx.version),
      u32(tx.lockTime),
      sha256(allOutpoints(tx)),
      sha256(concatBytes(...spent.map(({ amount }) => u64(amount)))),
      sha256(concatBytes(...spent.map(({ script }) => withLength(script)))),
      sha256(allSequences(tx)),
      sha256(allOutputs(coin, tx)),
      u8(0),
      u32(index),
    ),
  );

/** ZIP243, of a transaction without shielded parts */
const zcashHash = (coin: Coin, signed: Signed): Uint8Array => {
  const { tx } = signed;
  // BLAKE2b takes exactly 16 bytes of personalization. That is why the names below have 16
  // letters, one of them cut short, and why the 12 letters of the outer name leave room for the
  // 4-byte branch id.
  const hash = (name: Uint8Array, bytes: Uint8Array) => blake2b(bytes, { dkLen: 32, personalization: name });
  // Stands for each of the three shielded parts when it is absent: zeros, not the hash of empty
  // bytes.
  const none = new Uint8Array(32);
  return hash(
    concatBytes(utf8ToBytes('ZcashSigHash'), u32(tx.branchId ?? 0)),
    concatBytes(
      u32(0x80000000 + tx.version),
      u32(tx.versionGroupId ?? 0),
      hash(utf8ToBytes('ZcashPrevoutHash'), allOutpoints(tx)),
      hash(utf8ToBytes('ZcashSequencHash'), allSequences(tx)),
      hash(utf8ToBytes('ZcashOutputsHash'), allOutputs(coin, tx)),
      none,
      none,
      none,
      u32(tx.lockTime),
      u32(tx.expiry ?? 0),
      u64(0),
      u32(signsAll),
      spentInput(signed),
    ),
  );
};

/**
 * Joins two hashes: the transaction without scripts, and a list holding one script for each input,
 * empty but for the signed one. The split works because serializeInput writes no script for
 * Decred.
 */
const decredHash = (coin: Coin, { tx, index, scriptCode }: Signed): Uint8Array => {
  // Takes the upper half of the version field, where serializeHead writes 0 or 1 for the other
  // forms.
  const onlyScripts = 3;
  const scripts = tx.inputs.map((_, i) => withLength(i === index ? scriptCode : new Uint8Array()));
  return coinHash(
    coin,
    concatBytes(
      u32(signsAll),
      coinHash(coin, serializeWithoutWitness(coin, tx)),
      coinHash(coin, concatBytes(u16(tx.version), u16(onlyScripts), varint(scripts.length), ...scripts)),
    ),
  );
};

/**
 * The order of the tests matters. Decred and Zcash from version 4 on have their own layout
 * whatever the script kind, while older Zcash transactions fall through to the common ones. A
 * legacy input of a coin with a fork id takes the segwit layout, so its amount is signed too.
 */
export const signatureHash = (coin: Coin, signed: Signed): Uint8Array => {
  if (coin.format === 'decred') return decredHash(coin, signed);
  if (coin.format === 'zcash' && signed.tx.version >= 4) return zcashHash(coin, signed);
  if (signed.kind === 'taproot') return taprootHash(coin, signed);
  return signed.kind === 'legacy' && coin.forkId === undefined
    ? legacyHash(coin, signed)
    : segwitHash(coin, signed);
};
