import { bytesToHex } from '@noble/hashes/utils.js';
import { BufferWriter } from '../BufferWriter.ts';
import type { Bytes } from '../bytes.ts';
import { hash256 } from '../crypto.ts';
import { reverseBuffer } from '../integers.ts';
import { bitcoin, type Network } from '../networks.ts';
import { Hash256bit } from '../types.ts';
import { bitcoinFormat } from './bitcoin.ts';
import type { DashSpecific } from './dash.ts';
import type { TransactionFormat } from './format.ts';
import { baseSize, type TransactionInput, type TransactionOutput } from './parts.ts';
import type { ZcashSpecific } from './zcash.ts';

export interface TransactionOptions {
  /** Decides the format. */
  network?: Network;
  /** What only this kind of network has. */
  txSpecific?: ZcashSpecific | DashSpecific;
  /** Accepts bytes after the end of a parsed transaction. */
  nostrict?: boolean;
}

export function isCoinbaseHash(hash: Bytes): boolean {
  Hash256bit(hash);
  return hash.every((byte) => byte === 0);
}

export class TransactionBase {
  version = 1;
  locktime = 0;
  ins: TransactionInput[] = [];
  outs: TransactionOutput[] = [];
  network: Network;
  specific?: ZcashSpecific | DashSpecific;
  /** Peercoin. */
  timestamp?: number;
  /** Zcash from version 3 on, and Decred. */
  expiry?: number;
  /** Dash and Decred. */
  type?: number;
  readonly #format: TransactionFormat;

  constructor(options: TransactionOptions = {}, format: TransactionFormat = bitcoinFormat) {
    this.network = options.network ?? bitcoin;
    this.specific = options.txSpecific;
    this.#format = format;
    format.prepare?.(this);
  }

  isCoinbase(): boolean {
    return this.ins.length === 1 && isCoinbaseHash(this.ins[0]!.hash);
  }

  hasWitnesses(): boolean {
    return this.#format.hasWitnesses?.(this) ?? this.ins.some((input) => input.witness.length > 0);
  }

  weight(): number {
    return this.#format.weight?.(this) ?? 3 * this.byteLength(false) + this.byteLength(true);
  }

  virtualSize(): number {
    return Math.ceil(this.weight() / 4);
  }

  byteLength(includeWitness = true): number {
    return this.#format.byteLength?.(this, includeWitness) ?? baseSize(this, includeWitness);
  }

  /** The hash in internal byte order, the reverse of the id; with witnesses it is the witness hash. */
  getHash(forWitness = false): Bytes {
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
    return offset === undefined ? target : target.subarray(offset, writer.offset);
  }

  toHex(): string {
    return bytesToHex(this.toBuffer());
  }
}
