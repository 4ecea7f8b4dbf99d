/*
 * Reads and writes the bitcoin layout without witnesses, splitting the first four bytes into
 * version and type and adding a payload to special transactions. The payload lives in the specific
 * data, from which writing, sizing and the extra data take it.
 */
import { BufferWriter } from '../BufferWriter.ts';
import type { Bytes } from '../bytes.ts';
import type { TransactionFormat } from './format.ts';
import { baseSize, readInputs, readOutputs, varSliceSize, writeInputs, writeOutputs } from './parts.ts';
import type { TransactionData } from './TransactionData.ts';

const payloadOf = (tx: TransactionData): Bytes | undefined =>
  tx.specific?.type === 'dash' ? tx.specific.extraPayload : undefined;

export const dashFormat: TransactionFormat = {
  prepare(tx) {
    // Keeps specific data that the caller passed in the options.
    tx.specific ??= { type: 'dash' };
  },

  read(tx, reader) {
    tx.version = reader.readUInt16();
    tx.type = reader.readUInt16();
    tx.ins = readInputs(reader);
    tx.outs = readOutputs(reader);
    tx.locktime = reader.readUInt32();
    // A type under version 2 has no payload: 02000100 reads as version 2, type 1, and ends with
    // the locktime.
    const isSpecial = tx.version >= 3 && tx.type !== 0;
    tx.specific = { type: 'dash', ...(isSpecial && { extraPayload: reader.readVarSlice() }) };
  },

  write(tx, writer) {
    // The type is written under every version, so that each transaction keeps its bytes and its id.
    if (tx.type) {
      // Version 3 and type 5 give 03000500. With type 0 the four-byte form gives the same bytes
      // for a small version: 2 becomes 02000000.
      writer.writeUInt16(tx.version);
      writer.writeUInt16(tx.type);
    } else {
      writer.writeInt32(tx.version);
    }
    writeInputs(writer, tx.ins);
    writeOutputs(writer, tx.outs);
    writer.writeUInt32(tx.locktime);
    const payload = payloadOf(tx);
    if (payload) writer.writeVarSlice(payload);
  },

  byteLength(tx) {
    const payload = payloadOf(tx);
    return baseSize(tx, false) + (payload ? varSliceSize(payload) : 0);
  },

  getExtraData(tx) {
    const payload = payloadOf(tx);
    if (!payload) return undefined;
    // The length prefix belongs to the extra data, so the payload aabbcc comes back as 03aabbcc.
    const writer = new BufferWriter(new Uint8Array(varSliceSize(payload)));
    writer.writeVarSlice(payload);
    return writer.bytes;
  },
};
