/*
 * Reads and writes transactions in two parts: a prefix with inputs, outputs, locktime and expiry,
 * then a list of witnesses that a full transaction adds. The type field tells which parts are
 * there. Writing without witnesses puts the prefix type into the header, so the id depends on the
 * prefix alone. Hashing uses blake256 instead of the default.
 */
import { blake256 } from '../crypto.ts';
import { varIntSize } from '../integers.ts';
import type { TransactionFormat } from './format.ts';
import { EMPTY_SCRIPT, outputsSize, varSliceSize } from './parts.ts';
import type { TransactionData } from './TransactionData.ts';

/** Serialisation types: the whole transaction, or only what its id covers. */
const FULL = 0;
const PREFIX = 1;

/**
 * Decided by the type and not by the inputs, so a full transaction has a witness part even when
 * its lists are empty.
 */
const hasWitnesses = ({ type }: TransactionData): boolean => type === FULL;

function byteLength(tx: TransactionData, includeWitness: boolean): number {
  const count = varIntSize(tx.ins.length);
  // 4 bytes hold version and type. An input takes 41: hash 32, index 4, tree 1, sequence 4. An
  // output adds 2 for its script version, and the last 8 are locktime and expiry.
  const prefix = 4 + count + 41 * tx.ins.length + outputsSize(tx.outs) + 2 * tx.outs.length + 8;
  if (!includeWitness || !hasWitnesses(tx)) return prefix;
  // The 16 bytes are value 8, height 4 and block index 4.
  const witnesses = tx.ins.map(
    ({ decredWitness }) => 16 + varSliceSize(decredWitness?.script ?? EMPTY_SCRIPT),
  );
  // Starts with the count added once more, because the witness list repeats the number of inputs.
  return witnesses.reduce((sum, size) => sum + size, prefix + count);
}

export const decredFormat: TransactionFormat = {
  read(tx, reader) {
    tx.version = reader.readUInt16();
    tx.type = reader.readUInt16();
    if (tx.version !== 1) throw new Error('Unsupported Decred transaction version');
    if (tx.type !== FULL && tx.type !== PREFIX) throw new Error('Unsupported Decred transaction type');
    tx.ins = reader.readList(() => ({
      hash: reader.readSlice(32),
      index: reader.readUInt32(),
      decredTree: reader.readUInt8(),
      sequence: reader.readUInt32(),
      script: EMPTY_SCRIPT,
      witness: [],
    }));
    tx.outs = reader.readList(() => {
      const value = reader.readUInt64String();
      const decredVersion = reader.readUInt16();
      if (decredVersion !== 0) throw new Error('Unsupported Decred script version');
      return { value, decredVersion, script: reader.readVarSlice() };
    });
    tx.locktime = reader.readUInt32();
    tx.expiry = reader.readUInt32();
    if (tx.type !== FULL) return;
    // Witnesses are matched to inputs by position, so the two counts have to be equal.
    if (reader.readVarInt() !== tx.ins.length) throw new Error('Non equal number of ins and witnesses');
    for (const input of tx.ins) {
      input.decredWitness = {
        value: reader.readUInt64String(),
        height: reader.readUInt32(),
        blockIndex: reader.readUInt32(),
        script: reader.readVarSlice(),
      };
    }
  },

  write(tx, writer, includeWitness) {
    writer.writeUInt16(tx.version);
    // A transaction without a type is written as a prefix, in line with hasWitnesses, which is
    // false for it.
    writer.writeUInt16(includeWitness ? (tx.type ?? PREFIX) : PREFIX);
    writer.writeList(tx.ins, (input) => {
      writer.writeSlice(input.hash);
      writer.writeUInt32(input.index);
      writer.writeUInt8(input.decredTree ?? 0);
      writer.writeUInt32(input.sequence);
    });
    writer.writeList(tx.outs, (output) => {
      writer.writeUInt64(output.value);
      writer.writeUInt16(output.decredVersion ?? 0);
      writer.writeVarSlice(output.script);
    });
    writer.writeUInt32(tx.locktime);
    writer.writeUInt32(tx.expiry ?? 0);
    // The same condition as in byteLength; if the two differed, the written bytes would not fill
    // the size.
    if (!includeWitness || !hasWitnesses(tx)) return;
    writer.writeList(tx.ins, ({ decredWitness }) => {
      // Sizing accepts a missing witness as an empty script, but writing has no values to put
      // there and stops.
      if (!decredWitness) throw new Error('Decred input has no witness');
      writer.writeUInt64(decredWitness.value);
      writer.writeUInt32(decredWitness.height);
      writer.writeUInt32(decredWitness.blockIndex);
      writer.writeVarSlice(decredWitness.script);
    });
  },

  byteLength,

  hasWitnesses,

  // Witness bytes weigh as much as the others, without the factor of 3 for the base part.
  weight: (tx) => byteLength(tx, true),

  hash: blake256,
};
