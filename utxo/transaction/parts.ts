/*
 * Holds the size, read and write rules for inputs and outputs that several formats share. The
 * sizes are sums over the same fields that the writers put out, so a change to a field has to be
 * made in both places, or toBuffer allocates the wrong length.
 */
import type { BufferReader } from '../BufferReader.ts';
import type { BufferWriter } from '../BufferWriter.ts';
import type { Bytes } from '../bytes.ts';
import { varIntSize } from '../integers.ts';
import type { TransactionData, TransactionInput, TransactionOutput } from './TransactionData.ts';

export const EMPTY_SCRIPT: Bytes = new Uint8Array();

/**
 * A script of 3 bytes takes 4: one for its length and three for itself.
 */
export const varSliceSize = (bytes: Bytes): number => varIntSize(bytes.length) + bytes.length;

export const vectorSize = (list: Bytes[]): number =>
  varIntSize(list.length) + list.reduce((sum, bytes) => sum + varSliceSize(bytes), 0);

/**
 * The 40 bytes are hash 32, index 4 and sequence 4.
 */
export const inputsSize = (ins: TransactionInput[]): number =>
  varIntSize(ins.length) + ins.reduce((sum, { script }) => sum + 40 + varSliceSize(script), 0);

/**
 * The 8 bytes are the value.
 */
export const outputsSize = (outs: TransactionOutput[]): number =>
  varIntSize(outs.length) + outs.reduce((sum, { script }) => sum + 8 + varSliceSize(script), 0);

export const hasWitnesses = ({ ins }: TransactionData): boolean =>
  ins.some(({ witness }) => witness.length > 0);

/** Size in the bitcoin format, which the other formats add to. */
export function baseSize(tx: TransactionData, includeWitness: boolean): number {
  // The 8 bytes are version and locktime. A timestamp adds 4 as soon as it is defined, even if it
  // is 0.
  const size = 8 + (tx.timestamp === undefined ? 0 : 4) + inputsSize(tx.ins) + outputsSize(tx.outs);
  if (!includeWitness || !hasWitnesses(tx)) return size;
  // The 2 bytes are marker and flag. Once one input has a witness, an input without one still
  // takes a byte for its empty list.
  return size + 2 + tx.ins.reduce((sum, { witness }) => sum + vectorSize(witness), 0);
}

/**
 * The witness starts empty, since its data stands after the outputs and is filled in by the
 * format.
 */
export const readInputs = (reader: BufferReader): TransactionInput[] =>
  reader.readList(() => ({
    hash: reader.readSlice(32),
    index: reader.readUInt32(),
    script: reader.readVarSlice(),
    sequence: reader.readUInt32(),
    witness: [],
  }));

export const writeInputs = (writer: BufferWriter, ins: TransactionInput[]): void =>
  writer.writeList(ins, (input) => {
    writer.writeSlice(input.hash);
    writer.writeUInt32(input.index);
    writer.writeVarSlice(input.script);
    writer.writeUInt32(input.sequence);
  });

/**
 * The value is kept as text because 64 bits exceed what a number holds exactly.
 */
export const readOutputs = (reader: BufferReader): TransactionOutput[] =>
  reader.readList(() => ({ value: reader.readUInt64String(), script: reader.readVarSlice() }));

export const writeOutputs = (writer: BufferWriter, outs: TransactionOutput[]): void =>
  writer.writeList(outs, (output) => {
    writer.writeUInt64(output.value);
    writer.writeVarSlice(output.script);
  });
