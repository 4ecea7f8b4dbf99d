/*
 * Places a 32-bit time stamp between the version and the inputs, and leaves sizes and hashing to
 * the defaults.
 */
import type { TransactionFormat } from './format.ts';
import { readInputs, readOutputs, writeInputs, writeOutputs } from './parts.ts';

/** The bitcoin format without witnesses and with a time stamp. */
export const peercoinFormat: TransactionFormat = {
  prepare(tx) {
    // Has to be defined from the start: baseSize counts the 4 bytes only then, while write always
    // puts them out.
    tx.timestamp = 0;
  },

  read(tx, reader) {
    tx.version = reader.readInt32();
    tx.timestamp = reader.readUInt32();
    tx.ins = readInputs(reader);
    tx.outs = readOutputs(reader);
    tx.locktime = reader.readUInt32();
  },

  write(tx, writer) {
    writer.writeInt32(tx.version);
    writer.writeUInt32(tx.timestamp ?? 0);
    writeInputs(writer, tx.ins);
    writeOutputs(writer, tx.outs);
    writer.writeUInt32(tx.locktime);
  },
};
