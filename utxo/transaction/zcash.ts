/*
 * Reads, writes and measures a Zcash transaction: the transparent part here, the shielded part
 * through the helpers in `shielded.ts`. `tx.version` decides which fields exist, so reading,
 * writing and sizing must branch on it alike. Shielded values travel in `tx.specific`, which
 * `read` assigns only after everything has parsed.
 */
import { BufferWriter } from '../BufferWriter.ts';
import type { TransactionFormat } from './format.ts';
import {
  EMPTY_SCRIPT,
  inputsSize,
  outputsSize,
  readInputs,
  readOutputs,
  writeInputs,
  writeOutputs,
} from './parts.ts';
import { readShielded, shieldedSize, writeShielded, type ZcashSpecific } from './shielded.ts';
import type { TransactionData } from './TransactionData.ts';

const createSpecific = (): ZcashSpecific => ({
  type: 'zcash',
  overwintered: 0,
  versionGroupId: 0,
  valueBalance: 0,
  vShieldedSpend: [],
  vShieldedOutput: [],
  joinsplits: [],
  joinsplitPubkey: EMPTY_SCRIPT,
  joinsplitSig: EMPTY_SCRIPT,
  bindingSig: EMPTY_SCRIPT,
});

/**
 * The fallback is a fresh object that isn't stored on `tx`, so changes to it would be lost.
 */
const specificOf = (tx: TransactionData): ZcashSpecific =>
  tx.specific?.type === 'zcash' ? tx.specific : createSpecific();

export const zcashFormat: TransactionFormat = {
  prepare(tx) {
    tx.specific ??= createSpecific();
    tx.expiry = 0;
  },

  read(tx, reader) {
    const specific = createSpecific();
    const header = reader.readUInt32();
    // The top bit is the flag, the other 31 the version: 0x80000004 gives 1 and 4.
    specific.overwintered = header >>> 31;
    tx.version = header & 0x7fffffff;
    if (typeof tx.network.consensusBranchId?.[tx.version] !== 'number') {
      throw new Error('Unsupported Zcash transaction');
    }
    if (tx.version >= 3) specific.versionGroupId = reader.readUInt32();
    tx.ins = readInputs(reader);
    tx.outs = readOutputs(reader);
    tx.locktime = reader.readUInt32();
    tx.expiry = tx.version >= 3 ? reader.readUInt32() : 0;
    readShielded(reader, tx.version, specific);
    tx.specific = specific;
  },

  write(tx, writer) {
    const specific = specificOf(tx);
    if (tx.version >= 3) {
      // With the flag set, `1 << 31` makes the number negative, hence the signed write.
      writer.writeInt32(tx.version | (specific.overwintered << 31));
      writer.writeUInt32(specific.versionGroupId);
    } else {
      writer.writeInt32(tx.version);
    }
    writeInputs(writer, tx.ins);
    writeOutputs(writer, tx.outs);
    writer.writeUInt32(tx.locktime);
    if (tx.version >= 3) writer.writeUInt32(tx.expiry ?? 0);
    writeShielded(writer, tx.version, specific);
  },

  byteLength(tx) {
    // Four bytes each for header and locktime make 8; group id and expiry bring it to 16 from
    // version 3.
    const transparent = (tx.version >= 3 ? 16 : 8) + inputsSize(tx.ins) + outputsSize(tx.outs);
    return transparent + shieldedSize(tx.version, specificOf(tx));
  },

  getExtraData(tx) {
    if (tx.version < 2) return undefined;
    const specific = specificOf(tx);
    // The buffer gets no spare room, so `shieldedSize` must match what `writeShielded` writes.
    const writer = new BufferWriter(new Uint8Array(shieldedSize(tx.version, specific)));
    writeShielded(writer, tx.version, specific);
    return writer.bytes;
  },
};
