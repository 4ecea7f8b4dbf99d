/*
 * Encodes integers, slices and counted lists into bytes that the caller has sized beforehand;
 * nothing here grows them. Writes land at `offset` and move it past what was written, so the calls
 * must follow the order of the fields. What is already written stays when a later write throws.
 */
import type { Bytes } from './bytes.ts';
import {
  assertInside,
  verifuint,
  writeInt64LE,
  writeLE,
  writeUInt64LEasString,
  writeVarInt,
} from './integers.ts';

/** Fills a byte string of fixed size from front to back. */
export class BufferWriter {
  readonly bytes: Bytes;
  offset: number;

  constructor(bytes: Bytes, offset = 0) {
    this.bytes = bytes;
    this.offset = offset;
  }

  writeUInt8(value: number): void {
    this.#writeUnsigned(value, 1);
  }

  writeUInt16(value: number): void {
    this.#writeUnsigned(value, 2);
  }

  writeUInt32(value: number): void {
    this.#writeUnsigned(value, 4);
  }

  /**
   * `value | 0` wraps to 32 signed bits, so a fraction or 2147483648, which turns into
   * -2147483648, no longer equals itself and is refused.
   */
  writeInt32(value: number): void {
    if (value !== (value | 0)) throw new RangeError(`Expected a signed 32-bit number, got ${value}`);
    writeLE(this.bytes, value, this.offset, 4);
    this.offset += 4;
  }

  writeUInt64(value: number | string): void {
    this.offset = writeUInt64LEasString(this.bytes, value, this.offset);
  }

  writeInt64(value: number | string): void {
    this.offset = writeInt64LE(this.bytes, value, this.offset);
  }

  writeVarInt(value: number): void {
    // This helper's result is a size and is added, while the results of the 64-bit helpers replace
    // the offset.
    this.offset += writeVarInt(this.bytes, value, this.offset);
  }

  writeSlice(slice: Bytes): void {
    assertInside(this.bytes, this.offset, slice.length);
    this.bytes.set(slice, this.offset);
    this.offset += slice.length;
  }

  writeVarSlice(slice: Bytes): void {
    this.writeVarInt(slice.length);
    this.writeSlice(slice);
  }

  writeVector(slices: Bytes[]): void {
    this.writeList(slices, (slice) => this.writeVarSlice(slice));
  }

  /** Writes the count of the items and then each of them. */
  writeList<T>(items: T[], writeItem: (item: T) => void): void {
    this.writeVarInt(items.length);
    for (const item of items) writeItem(item);
  }

  #writeUnsigned(value: number, size: 1 | 2 | 4): void {
    // The limit is 255, 65535 or 4294967295. A shift wouldn't do for four bytes, since `1 << 32`
    // is 1.
    verifuint(value, 2 ** (8 * size) - 1);
    writeLE(this.bytes, value, this.offset, size);
    this.offset += size;
  }
}
