/*
 * Reads and writes the common layout, with witness data after the outputs when at least one input
 * has some. It also accepts the extension flag, but does not write it back.
 */
import type { BufferReader } from '../BufferReader.ts';
import type { TransactionFormat } from './format.ts';
import { hasWitnesses, readInputs, readOutputs, writeInputs, writeOutputs } from './parts.ts';

const MARKER = 0x00;
const WITNESS = 0x01;
/** Of what Litecoin's extension block pays out. Its id and the device's copy leave that block out. */
const EXTENSION = 0x08;

const readFlags = (reader: BufferReader): number => {
  const start = reader.offset;
  // The marker stands where the input count would be. 00 01 gives the witness flag, while 00 02
  // has an unknown bit, so the reader goes back and takes 00 as a count of no inputs.
  const flags = reader.readUInt8() === MARKER ? reader.readUInt8() : 0;
  if (flags && !(flags & ~(WITNESS | EXTENSION))) return flags;
  reader.offset = start;
  return 0;
};

export const bitcoinFormat: TransactionFormat = {
  read(tx, reader) {
    tx.version = reader.readInt32();
    const flags = readFlags(reader);
    tx.ins = readInputs(reader);
    tx.outs = readOutputs(reader);
    if (flags & WITNESS) {
      for (const input of tx.ins) input.witness = reader.readVector();
      // Such a transaction would be written without the marker and flag, and so not return to the
      // bytes it came from.
      if (!hasWitnesses(tx)) throw new Error('Transaction has superfluous witness data');
    }
    if (flags & EXTENSION && reader.readUInt8() !== 0)
      throw new Error('Transaction has data of the extension block until it is confirmed');
    tx.locktime = reader.readUInt32();
  },

  write(tx, writer, includeWitness) {
    const isWitness = includeWitness && hasWitnesses(tx);
    writer.writeInt32(tx.version);
    if (isWitness) {
      writer.writeUInt8(MARKER);
      writer.writeUInt8(WITNESS);
    }
    writeInputs(writer, tx.ins);
    writeOutputs(writer, tx.outs);
    if (isWitness) for (const input of tx.ins) writer.writeVector(input.witness);
    writer.writeUInt32(tx.locktime);
  },
};
