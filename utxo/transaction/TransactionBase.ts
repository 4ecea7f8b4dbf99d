/*
 * Sizes, writes and hashes a transaction through the format it was built with. The optional hooks
 * of the format replace the bitcoin rules one by one, and a hook that is absent falls back to the
 * shared function. Ids and hashes come from toBuffer, which in turn relies on byteLength to
 * allocate its memory, so the size and write rules of a format have to agree.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { BufferWriter } from '../BufferWriter.ts';
import type { Bytes } from '../bytes.ts';
import { hash256 } from '../crypto.ts';
import { reverseBuffer } from '../integers.ts';
import { Hash256bit } from '../types.ts';
import { bitcoinFormat } from './bitcoin.ts';
import type { TransactionFormat } from './format.ts';
import { baseSize, hasWitnesses } from './parts.ts';
import type { ZcashSpecific } from './shielded.ts';
import { type DashSpecific, TransactionData, type TransactionOptions } from './TransactionData.ts';

export function isCoinbaseHash(hash: Bytes): boolean {
  Hash256bit(hash);
  return hash.every((byte) => byte === 0);
}

export class TransactionBase extends TransactionData {
  readonly #format: TransactionFormat;

  constructor(options: TransactionOptions = {}, format: TransactionFormat = bitcoinFormat) {
    super(options);
    this.#format = format;
    // Runs after the base constructor has set the fields, so the format can see the options and
    // replace defaults.
    format.prepare?.(this);
  }

  isCoinbase(): boolean {
    return this.ins.length === 1 && isCoinbaseHash(this.ins[0]!.hash);
  }

  hasWitnesses(): boolean {
    // The chosen function is called without the format as its receiver, so such a hook must not
    // use "this".
    return (this.#format.hasWitnesses ?? hasWitnesses)(this);
  }

  weight(): number {
    // For 100 bytes without witnesses and 200 with them the weight is 3 * 100 + 200 = 500, a
    // virtual size of 125.
    return this.#format.weight?.(this) ?? 3 * this.byteLength(false) + this.byteLength(true);
  }

  virtualSize(): number {
    return Math.ceil(this.weight() / 4);
  }

  byteLength(includeWitness = true): number {
    return (this.#format.byteLength ?? baseSize)(this, includeWitness);
  }

  /** The hash in internal byte order, the reverse of the id; with witnesses it is the witness hash. */
  getHash(forWitness = false): Bytes {
    // The witness hash of a coinbase is defined as 32 zero bytes, since the coinbase itself
    // commits to the witness hashes.
    if (forWitness && this.isCoinbase()) return new Uint8Array(32);
    return (this.#format.hash ?? hash256)(this.toBuffer(undefined, undefined, forWitness));
  }

  getId(): string {
    return bytesToHex(reverseBuffer(this.getHash()));
  }

  getExtraData(): Bytes | undefined {
    return this.#format.getExtraData?.(this);
  }

  getSpecificData(): ZcashSpecific | DashSpecific | undefined {
    return this.specific;
  }

  /** Writes into the given bytes; with an offset the result is only the written part. */
  toBuffer(bytes?: Bytes, offset?: number, includeWitness = true): Bytes {
    const target = bytes ?? new Uint8Array(this.byteLength(includeWitness));
    const writer = new BufferWriter(target, offset);
    this.#format.write(this, writer, includeWitness);
    // Memory allocated here has the exact size, so a gap means that a field was too short; its
    // trailing zeros would otherwise be hashed. Bytes from a caller may be longer and are not
    // compared.
    if (!bytes && writer.offset !== target.length) {
      throw new TypeError('Transaction has a hash or another field that is shorter than its format asks for');
    }
    return offset === undefined ? target : target.subarray(offset, writer.offset);
  }

  toHex(): string {
    return bytesToHex(this.toBuffer());
  }
}
