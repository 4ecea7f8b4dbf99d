import type { TransactionFormat } from './format.ts';
import { hasWitnesses, readInputs, readOutputs, writeInputs, writeOutputs } from './parts.ts';

const MARKER = 0x00;
const FLAG = 0x01;

export const bitcoinFormat: TransactionFormat = {
  read(tx, reader) {
    tx.version = reader.readInt32();
    const start = reader.offset;
    const isWitness = reader.readUInt8() === MARKER && reader.readUInt8() === FLAG;
    if (!isWitness) reader.offset = start;
    tx.ins = readInputs(reader);
    tx.outs = readOutputs(reader);
    if (isWitness) {
      for (const input of tx.ins) input.witness = reader.readVector();
      if (!hasWitnesses(tx)) throw new Error('Transaction has superfluous witness data');
    }
    tx.locktime = reader.readUInt32();
  },

  write(tx, writer, includeWitness) {
    const isWitness = includeWitness && hasWitnesses(tx);
    writer.writeInt32(tx.version);
    if (isWitness) {
      writer.writeUInt8(MARKER);
      writer.writeUInt8(FLAG);
    }
    writeInputs(writer, tx.ins);
    writeOutputs(writer, tx.outs);
    if (isWitness) for (const input of tx.ins) writer.writeVector(input.witness);
    writer.writeUInt32(tx.locktime);
  },
};
