import type { BufferReader } from '../BufferReader.ts';
import type { BufferWriter } from '../BufferWriter.ts';
import type { Bytes } from '../bytes.ts';
import type { TransactionData } from './TransactionData.ts';

/** How one family of networks reads and writes its transactions, and where it departs from the common rules. */
export interface TransactionFormat {
  /** Sets what a new transaction of this format starts with. */
  prepare?(tx: TransactionData): void;
  read(tx: TransactionData, reader: BufferReader): void;
  write(tx: TransactionData, writer: BufferWriter, includeWitness: boolean): void;
  byteLength?(tx: TransactionData, includeWitness: boolean): number;
  hasWitnesses?(tx: TransactionData): boolean;
  weight?(tx: TransactionData): number;
  hash?(bytes: Bytes): Bytes;
  getExtraData?(tx: TransactionData): Bytes | undefined;
}
