import type { BufferReader } from '../BufferReader.ts';
import type { BufferWriter } from '../BufferWriter.ts';
import type { Bytes } from '../bytes.ts';
import type { TransactionBase } from './TransactionBase.ts';

/** How one family of networks reads and writes its transactions, and where it departs from the common rules. */
export interface TransactionFormat {
  /** Sets what a new transaction of this format starts with. */
  prepare?(tx: TransactionBase): void;
  read(tx: TransactionBase, reader: BufferReader): void;
  write(tx: TransactionBase, writer: BufferWriter, includeWitness: boolean): void;
  byteLength?(tx: TransactionBase, includeWitness: boolean): number;
  hasWitnesses?(tx: TransactionBase): boolean;
  weight?(tx: TransactionBase): number;
  hash?(bytes: Bytes): Bytes;
  getExtraData?(tx: TransactionBase): Bytes | undefined;
}
