/*
 * Decodes integers, slices and counted lists from a byte string. `offset` is the one moving state:
 * each read starts there and moves it past what was read, so the calls have to follow the order of
 * the encoded fields. The composite reads are built from the smaller ones, with the count or
 * length coming first.
 */
import { type Bytes, plain } from './bytes.ts';
import {
  assertInside,
  readInt32LE,
  readInt64LE,
  readUInt16LE,
  readUInt32LE,
  readUInt64LE,
  readUInt64LEasString,
  readVarInt,
} from './integers.ts';

/** Reads a byte string from front to back. */
export class BufferReader {
  readonly bytes: Bytes;
  offset: number;

  constructor(bytes: Bytes, offset = 0) {
    this.bytes = plain(bytes);
    this.offset = offset;
  }

  readUInt8(): number {
    assertInside(this.bytes, this.offset, 1);
    return this.bytes[this.offset++]!;
  }

  readUInt16(): number {
    return this.#read(readUInt16LE, 2);
  }

  readUInt32(): number {
    return this.#read(readUInt32LE, 4);
  }

  readInt32(): number {
    return this.#read(readInt32LE, 4);
  }

  readUInt64(): number {
    return this.#read(readUInt64LE, 8);
  }

  readUInt64String(): string {
    return this.#read(readUInt64LEasString, 8);
  }

  readInt64(): number {
    return this.#read(readInt64LE, 8);
  }

  readVarInt(): number {
    const { number, size } = readVarInt(this.bytes, this.offset);
    this.offset += size;
    return number;
  }

  readSlice(length: number): Bytes {
    assertInside(this.bytes, this.offset, length);
    const start = this.offset;
    this.offset += length;
    return this.bytes.slice(start, this.offset);
  }

  /**
   * The length comes first as a varint: 02 aa bb read from offset 0 gives aa bb and leaves the
   * offset at 3.
   */
  readVarSlice(): Bytes {
    return this.readSlice(this.readVarInt());
  }

  readVector(): Bytes[] {
    return this.readList(() => this.readVarSlice());
  }

  /** Reads a count and that many items; a count that the bytes can't hold fails at the first missing item. */
  readList<T>(readItem: () => T): T[] {
    const items: T[] = [];
    for (let left = this.readVarInt(); left > 0; left--) items.push(readItem());
    return items;
  }

  /**
   * The offset moves after `read` has returned, so a read that throws leaves it where it was.
   */
  #read<T>(read: (bytes: Bytes, offset: number) => T, size: number): T {
    const value = read(this.bytes, this.offset);
    this.offset += size;
    return value;
  }
}
