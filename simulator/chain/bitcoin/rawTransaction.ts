/*
 * Turns the bytes of bitcoin-like transactions into records and back, and derives their ids.
 * Reading needs the coin's format to know which extra fields to expect; writing doesn't, because a
 * field that was absent is undefined in the record and is left out again. The small writers for
 * numbers, counts, outpoints and outputs build the pieces that the whole is joined from.
 */
import { createHash } from 'node:crypto';

export interface RawInput {
  txid: string;
  vout: number;
  script: Buffer;
  sequence: number;
  witness: Buffer[];
}

export interface RawOutput {
  value: bigint;
  script: Buffer;
}

export interface RawTransaction {
  /** The first four bytes; newer Zcash-like transactions have the top bit set. */
  header: number;
  inputs: RawInput[];
  outputs: RawOutput[];
  lockTime: number;
  /** Peercoin's time stamp. */
  time?: number;
  /** Zcash-like coins: group id and expiry height. */
  group?: number;
  expiry?: number;
  /** What follows the transparent part, as it is. */
  rest: Buffer;
}

export type Format = 'bitcoin' | 'peercoin' | 'zcash' | 'dash';

export const sha256d = (bytes: Uint8Array): Buffer => {
  const once = createHash('sha256').update(bytes).digest();
  return createHash('sha256').update(once).digest();
};

class Reader {
  at = 0;
  constructor(readonly bytes: Buffer) {}
  /**
   * Checks before it moves, so a failed read leaves the position where it was. The result is a
   * view into the same memory, not a copy.
   */
  take(length: number): Buffer {
    if (this.at + length > this.bytes.length) throw new Error('The transaction ends too early.');
    this.at += length;
    return this.bytes.subarray(this.at - length, this.at);
  }
  u32 = () => this.take(4).readUInt32LE();
  u64 = () => this.take(8).readBigUInt64LE();
  /**
   * Counts below 0xfd are a single byte; 0xfd, 0xfe and 0xff announce two, four or eight bytes.
   * The bytes fd 2c 01 mean 300.
   */
  count(): number {
    const first = this.take(1)[0]!;
    if (first < 0xfd) return first;
    if (first === 0xfd) return this.take(2).readUInt16LE();
    if (first === 0xfe) return this.u32();
    const long = this.u64();
    // Compared while still a bigint, since Number would round very large values.
    if (long > BigInt(this.bytes.length)) throw new Error('The transaction counts more than it holds.');
    return Number(long);
  }
  /**
   * An arrow function, so that it can be handed to list() without losing its reader.
   */
  slice = () => this.take(this.count());
  list<T>(read: () => T): T[] {
    const length = this.count();
    // An entry takes at least one byte, so a greater count is wrong, and no huge array is made for
    // it.
    if (length > this.bytes.length) throw new Error('The transaction counts more than it holds.');
    return Array.from({ length }, read);
  }
}

export const u32 = (value: number): Buffer => {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(value);
  return bytes;
};

export const u64 = (value: bigint): Buffer => {
  const bytes = Buffer.alloc(8);
  bytes.writeBigUInt64LE(value);
  return bytes;
};

/**
 * Writes the shortest form that count() of the reader takes: 252 is one byte, 253 becomes fd fd
 * 00. Beyond 32 bits, u32 throws.
 */
export const count = (value: number): Buffer => {
  if (value < 0xfd) return Buffer.from([value]);
  if (value <= 0xffff) return Buffer.from([0xfd, value & 0xff, value >> 8]);
  return Buffer.concat([Buffer.from([0xfe]), u32(value)]);
};

const slice = (bytes: Buffer): Buffer => Buffer.concat([count(bytes.length), bytes]);

export const outpoint = (input: RawInput): Buffer =>
  Buffer.concat([Buffer.from(input.txid, 'hex').reverse(), u32(input.vout)]);

export const writeOutput = (output: RawOutput): Buffer =>
  Buffer.concat([u64(output.value), slice(output.script)]);

/**
 * The unsigned shift matters: with >> a set top bit would give -1 instead of 1.
 */
const isOverwintered = (format: Format, header: number) => format === 'zcash' && header >>> 31 === 1;

export const readTransaction = (bytes: Buffer, format: Format): RawTransaction => {
  const reader = new Reader(bytes);
  const header = reader.u32();
  const overwintered = isOverwintered(format, header);
  const group = overwintered ? reader.u32() : undefined;
  const time = format === 'peercoin' ? reader.u32() : undefined;
  // Where the count of inputs would stand, 0 followed by 1 announces witnesses.
  const segwit = format === 'bitcoin' && bytes[reader.at] === 0 && bytes[reader.at + 1] === 1;
  if (segwit) reader.take(2);
  // Ids are shown in reverse byte order. reverse() works in place, so the bytes are copied first
  // to leave the source as it is.
  const inputs = reader.list<RawInput>(() => ({
    txid: Buffer.from(reader.take(32)).reverse().toString('hex'),
    vout: reader.u32(),
    script: reader.slice(),
    sequence: reader.u32(),
    witness: [],
  }));
  const outputs = reader.list<RawOutput>(() => ({ value: reader.u64(), script: reader.slice() }));
  // Witnesses come after the outputs, one list per input in the same order.
  if (segwit) for (const input of inputs) input.witness = reader.list(reader.slice);
  const lockTime = reader.u32();
  const expiry = overwintered ? reader.u32() : undefined;
  const rest = reader.take(bytes.length - reader.at);
  // The other formats may carry more data here, which is kept so that writing gives the same bytes
  // again.
  if (rest.length > 0 && (format === 'bitcoin' || format === 'peercoin')) {
    throw new Error('The transaction has unexpected bytes at its end.');
  }
  return { header, inputs, outputs, lockTime, time, group, expiry, rest };
};

/**
 * Once one input has a witness, the others are written with an empty list, as the reader expects
 * one for each.
 */
export const writeTransaction = (tx: RawTransaction, withWitness = true): Buffer => {
  const segwit = withWitness && tx.inputs.some(({ witness }) => witness.length > 0);
  return Buffer.concat([
    u32(tx.header),
    tx.group === undefined ? Buffer.alloc(0) : u32(tx.group),
    tx.time === undefined ? Buffer.alloc(0) : u32(tx.time),
    segwit ? Buffer.from([0, 1]) : Buffer.alloc(0),
    count(tx.inputs.length),
    ...tx.inputs.flatMap((input) => [outpoint(input), slice(input.script), u32(input.sequence)]),
    count(tx.outputs.length),
    ...tx.outputs.map(writeOutput),
    ...(segwit ? tx.inputs.flatMap(({ witness }) => [count(witness.length), ...witness.map(slice)]) : []),
    u32(tx.lockTime),
    tx.expiry === undefined ? Buffer.alloc(0) : u32(tx.expiry),
    tx.rest,
  ]);
};

/**
 * Witnesses don't count towards the id, so adding them leaves it unchanged.
 */
export const transactionId = (tx: RawTransaction): string =>
  sha256d(writeTransaction(tx, false)).reverse().toString('hex');
