/*
 * Reads, writes and sizes the shielded spends, outputs and JoinSplits of Zcash transactions,
 * without checking any proof. Tables of field lengths drive both directions, so reading and
 * writing keep the same order. The transaction version decides which parts exist: none for 1,
 * JoinSplits from 2 on, and from 4 on also a balance, spends and outputs. shieldedSize repeats
 * these conditions with fixed sizes and has to change together with them.
 */
import type { BufferReader } from '../BufferReader.ts';
import type { BufferWriter } from '../BufferWriter.ts';
import type { Bytes } from '../bytes.ts';
import { varIntSize } from '../integers.ts';

/** The shielded parts are carried as they are: byte strings of fixed lengths, in the order they stand in. */
const GROTH16 = { sA: 48, sB: 96, sC: 48 };
/**
 * The order of the keys is the order of the bytes, because Object.entries follows it; moving a key
 * changes the format.
 */
const SPEND = { cv: 32, anchor: 32, nullifier: 32, rk: 32 };
const OUTPUT = { cv: 32, cmu: 32, ephemeralKey: 32, encCiphertext: 580, outCiphertext: 80 };
/** Each compressed point with the leading byte of its curve group and the length of its x. */
const PHGR13 = {
  gA: [0x02, 32],
  gAPrime: [0x02, 32],
  gB: [0x0a, 64],
  gBPrime: [0x02, 32],
  gC: [0x02, 32],
  gCPrime: [0x02, 32],
  gK: [0x02, 32],
  gH: [0x02, 32],
} as const;

/**
 * Turns a table of lengths into the type of the object that holds its byte strings, so the two
 * cannot drift apart.
 */
type Slices<T> = { [Field in keyof T]: Bytes };

export type Groth16Proof = { type: 'sapling' } & Slices<typeof GROTH16>;
/**
 * A point is held as the low bit of its leading byte and its x; the rest of that byte comes from
 * the table.
 */
export type Phgr13Proof = { type: 'joinsplit' } & {
  [Point in keyof typeof PHGR13]: { yLsb: number; x: Bytes };
};

export type ShieldedSpend = Slices<typeof SPEND> & { zkproof: Groth16Proof; spendAuthSig: Bytes };
export type ShieldedOutput = Slices<typeof OUTPUT> & { zkproof: Groth16Proof };

export interface JoinSplit {
  vpubOld: number;
  vpubNew: number;
  anchor: Bytes;
  nullifiers: Bytes[];
  commitments: Bytes[];
  ephemeralKey: Bytes;
  randomSeed: Bytes;
  macs: Bytes[];
  /**
   * The type of the proof decides how it is written, while on reading the version decides.
   */
  zkproof: Groth16Proof | Phgr13Proof;
  ciphertexts: Bytes[];
}

export interface ZcashSpecific {
  type: 'zcash';
  overwintered: number;
  versionGroupId: number;
  valueBalance: number;
  vShieldedSpend: ShieldedSpend[];
  vShieldedOutput: ShieldedOutput[];
  joinsplits: JoinSplit[];
  joinsplitPubkey: Bytes;
  joinsplitSig: Bytes;
  bindingSig: Bytes;
}

/**
 * Four slices of 32 bytes, a proof of 192 and a signature of 64: 128 + 192 + 64 = 384.
 */
const SPEND_SIZE = 384;
/**
 * The slices add up to 3 * 32 + 580 + 80 = 756, and the proof adds 192.
 */
const OUTPUT_SIZE = 948;
/**
 * Outside the proof there are 304 bytes before it and 2 * 601 = 1202 after it. The proof adds 192
 * in the first case; in the second it adds 7 * 33 + 65 = 296.
 */
const JOINSPLIT_SIZE = { sapling: 1698, joinsplit: 1802 };

const isShielded = ({ vShieldedSpend, vShieldedOutput }: ZcashSpecific): boolean =>
  vShieldedSpend.length + vShieldedOutput.length > 0;

function readSlices<T extends Record<string, number>>(reader: BufferReader, lengths: T): Slices<T> {
  const entries = Object.entries(lengths).map(([field, length]) => [field, reader.readSlice(length)]);
  return Object.fromEntries(entries);
}

function writeSlice(writer: BufferWriter, slice: Bytes, length: number): void {
  // The formats carry no length for these fields, so a wrong one would shift what follows it.
  if (slice.length !== length) throw new TypeError(`Expected ${length} bytes, got ${slice.length}`);
  writer.writeSlice(slice);
}

function writeSlices<T extends Record<string, number>>(writer: BufferWriter, lengths: T, slices: Slices<T>) {
  for (const [field, length] of Object.entries(lengths)) writeSlice(writer, slices[field]!, length);
}

const readPair = (reader: BufferReader, length: number): Bytes[] => [
  reader.readSlice(length),
  reader.readSlice(length),
];

function writePair(writer: BufferWriter, pair: Bytes[], length: number): void {
  // The number of items is not written either, hence the check for exactly two.
  if (pair.length !== 2) throw new TypeError(`Expected 2 byte strings, got ${pair.length}`);
  for (const slice of pair) writeSlice(writer, slice, length);
}

const readGroth16 = (reader: BufferReader): Groth16Proof => ({
  type: 'sapling',
  ...readSlices(reader, GROTH16),
});

function readPhgr13(reader: BufferReader): Phgr13Proof {
  // The leading byte 03 gives yLsb 1, and writing combines 02 | 1 into 03 again. For gB the pair
  // is 0a and 0b.
  const points = Object.entries(PHGR13).map(([name, [, length]]) => [
    name,
    { yLsb: reader.readUInt8() & 1, x: reader.readSlice(length) },
  ]);
  return { type: 'joinsplit', ...Object.fromEntries(points) };
}

function writeProof(writer: BufferWriter, proof: Groth16Proof | Phgr13Proof): void {
  if (proof.type === 'sapling') {
    writeSlices(writer, GROTH16, proof);
    return;
  }
  // Follows the table and not the keys of the proof object, so a proof built by hand in another
  // order is still written correctly.
  for (const [name, [lead, length]] of Object.entries(PHGR13)) {
    const { yLsb, x } = proof[name as keyof typeof PHGR13];
    writer.writeUInt8(lead | yLsb);
    writeSlice(writer, x, length);
  }
}

/**
 * Properties are evaluated from top to bottom, so their order here is the order of reading and
 * must match writeJoinSplit.
 */
const readJoinSplit = (reader: BufferReader, version: number): JoinSplit => ({
  vpubOld: reader.readUInt64(),
  vpubNew: reader.readUInt64(),
  anchor: reader.readSlice(32),
  nullifiers: readPair(reader, 32),
  commitments: readPair(reader, 32),
  ephemeralKey: reader.readSlice(32),
  randomSeed: reader.readSlice(32),
  macs: readPair(reader, 32),
  zkproof: version >= 4 ? readGroth16(reader) : readPhgr13(reader),
  ciphertexts: readPair(reader, 601),
});

function writeJoinSplit(writer: BufferWriter, joinsplit: JoinSplit): void {
  writer.writeUInt64(joinsplit.vpubOld);
  writer.writeUInt64(joinsplit.vpubNew);
  writeSlice(writer, joinsplit.anchor, 32);
  writePair(writer, joinsplit.nullifiers, 32);
  writePair(writer, joinsplit.commitments, 32);
  writeSlice(writer, joinsplit.ephemeralKey, 32);
  writeSlice(writer, joinsplit.randomSeed, 32);
  writePair(writer, joinsplit.macs, 32);
  writeProof(writer, joinsplit.zkproof);
  writePair(writer, joinsplit.ciphertexts, 601);
}

/** Reads all that follows the transparent part. */
export function readShielded(reader: BufferReader, version: number, specific: ZcashSpecific): void {
  if (version >= 4) {
    specific.valueBalance = reader.readInt64();
    // The balance is held as a number, which is exact only up to 2^53 - 1 in either direction;
    // beyond that it could not be written back.
    if (!Number.isSafeInteger(specific.valueBalance)) throw new Error('value out of range');
    specific.vShieldedSpend = reader.readList(() => ({
      ...readSlices(reader, SPEND),
      zkproof: readGroth16(reader),
      spendAuthSig: reader.readSlice(64),
    }));
    specific.vShieldedOutput = reader.readList(() => ({
      ...readSlices(reader, OUTPUT),
      zkproof: readGroth16(reader),
    }));
  }
  if (version >= 2) {
    specific.joinsplits = reader.readList(() => readJoinSplit(reader, version));
    // Key and signature are shared by the JoinSplits of a transaction and are absent when there
    // are none.
    if (specific.joinsplits.length > 0) {
      specific.joinsplitPubkey = reader.readSlice(32);
      specific.joinsplitSig = reader.readSlice(64);
    }
  }
  // Stands after the JoinSplits although it belongs to spends and outputs, which is why the
  // version is asked a second time.
  if (version >= 4 && isShielded(specific)) specific.bindingSig = reader.readSlice(64);
}

export function writeShielded(writer: BufferWriter, version: number, specific: ZcashSpecific): void {
  if (version >= 4) {
    writer.writeInt64(specific.valueBalance);
    writer.writeList(specific.vShieldedSpend, (spend) => {
      writeSlices(writer, SPEND, spend);
      writeProof(writer, spend.zkproof);
      writeSlice(writer, spend.spendAuthSig, 64);
    });
    writer.writeList(specific.vShieldedOutput, (output) => {
      writeSlices(writer, OUTPUT, output);
      writeProof(writer, output.zkproof);
    });
  }
  if (version >= 2) {
    writer.writeList(specific.joinsplits, (joinsplit) => writeJoinSplit(writer, joinsplit));
    // Mirrors the reader: an empty list ends with its count, and the key and signature held in the
    // object are left out.
    if (specific.joinsplits.length > 0) {
      writeSlice(writer, specific.joinsplitPubkey, 32);
      writeSlice(writer, specific.joinsplitSig, 64);
    }
  }
  if (version >= 4 && isShielded(specific)) writeSlice(writer, specific.bindingSig, 64);
}

export function shieldedSize(version: number, specific: ZcashSpecific): number {
  const { vShieldedSpend: spends, vShieldedOutput: outputs, joinsplits } = specific;
  let size = 0;
  if (version >= 2) {
    const each = version >= 4 ? JOINSPLIT_SIZE.sapling : JOINSPLIT_SIZE.joinsplit;
    // The 96 bytes are the key of 32 and the signature of 64. One JoinSplit in version 2 takes 1 +
    // 1802 + 96 = 1899.
    size += varIntSize(joinsplits.length) + each * joinsplits.length + (joinsplits.length > 0 ? 96 : 0);
  }
  if (version >= 4) {
    // The 8 bytes are the balance. With empty lists version 4 takes 8 + 1 + 1 and 1 for the
    // JoinSplits, 11 in total.
    size += 8 + varIntSize(spends.length) + SPEND_SIZE * spends.length;
    size += varIntSize(outputs.length) + OUTPUT_SIZE * outputs.length;
    if (isShielded(specific)) size += 64;
  }
  return size;
}
