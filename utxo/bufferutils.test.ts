/*
 * Checks the integer codecs, the byte reader and writer, and the range checks against literal hex,
 * numbers and error texts. Single functions come first: a value is written into a fresh buffer and
 * compared as hex. The writer and reader then share one buffer, where reads have to follow the
 * order of the writes because the bytes carry no types. The rest covers what is refused and what
 * has to stay untouched.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { bufferutils, types } from './index.ts';

const { BufferReader, BufferWriter } = bufferutils;
const written = (write: (bytes: Uint8Array) => void, size = 8) => {
  const bytes = new Uint8Array(size);
  write(bytes);
  return bytesToHex(bytes);
};

test('64-bit numbers are exact or refused', () => {
  const largest = hexToBytes('ffffffffffffffff');
  expect(bufferutils.readUInt64LEasString(largest, 0)).toBe('18446744073709551615');
  // 2^64 − 1 is beyond what a plain number holds exactly, so this read must throw instead of
  // rounding.
  expect(() => bufferutils.readUInt64LE(largest, 0)).toThrow('value out of range');
  expect(bufferutils.readInt64LE(largest, 0)).toBe(-1);
  expect(written((bytes) => bufferutils.writeInt64LE(bytes, -2, 0))).toBe('feffffffffffffff');
  // 2^53 − 1 is 53 one bits: six bytes of ff, then the last five bits as 1f.
  expect(written((bytes) => bufferutils.writeUInt64LE(bytes, Number.MAX_SAFE_INTEGER, 0))).toBe(
    'ffffffffffff1f00',
  );
  for (const value of [5000, '5000']) {
    expect(written((bytes) => bufferutils.writeUInt64LEasString(bytes, value, 0))).toBe('8813000000000000');
  }
  const write = (value: number | string) => () =>
    written((b) => bufferutils.writeUInt64LEasString(b, value, 0));
  expect(write(2 ** 53)).toThrow('value out of range');
  expect(write('18446744073709551616')).toThrow('value out of range');
  expect(write(1.5)).toThrow('value has a fractional component');
  expect(write(Number.NaN)).toThrow('value has a fractional component');
  expect(write(-1)).toThrow('specified a negative value for writing an unsigned value');
  // BigInt by itself would read '' as 0, '0x10' as 16 and ' 1' as 1, so the text has to be checked
  // before it is converted.
  for (const text of ['', '-1', '0x10', '1e3', ' 1']) expect(write(text)).toThrow(TypeError);
});

// The rows sit on the edges where the form changes: 252 is its own byte, 253 takes fd and two
// bytes, 65536 fe and four, 2^32 ff and eight.
test.each([
  [252, 'fc'],
  [253, 'fdfd00'],
  [65535, 'fdffff'],
  [65536, 'fe00000100'],
  [2 ** 32, 'ff0000000001000000'],
])('varint %d', (value, hex) => {
  expect(bufferutils.varIntSize(value)).toBe(hex.length / 2);
  expect(written((bytes) => bufferutils.writeVarInt(bytes, value, 0), hex.length / 2)).toBe(hex);
  expect(bufferutils.readVarInt(hexToBytes(hex), 0)).toEqual({ number: value, size: hex.length / 2 });
});

// Up to 0x4b the length is itself the opcode; 0x4c needs an opcode in front, hence 4c twice.
test.each([
  [0x4b, '4b'],
  [0x4c, '4c4c'],
  [0x100, '4d0001'],
  [0x10000, '4e00000100'],
])('push of %d bytes', (length, hex) => {
  const size = hex.length / 2;
  expect(bufferutils.pushDataSize(length)).toBe(size);
  expect(written((bytes) => bufferutils.writePushDataInt(bytes, length, 0), size)).toBe(hex);
  const bytes = hexToBytes(hex);
  expect(bufferutils.readPushDataInt(bytes, 0)).toEqual({ opcode: bytes[0], number: length, size });
  // Without its last byte the length is cut off, which gives undefined and not a smaller number.
  if (size > 1) expect(bufferutils.readPushDataInt(bytes.subarray(0, -1), 0)).toBeUndefined();
});

test('what a writer writes, a reader reads', () => {
  const writer = new BufferWriter(new Uint8Array(45), 1);
  writer.writeUInt8(200);
  writer.writeUInt16(60000);
  writer.writeUInt32(4000000000);
  writer.writeInt32(-5);
  // 2^53 + 1 would turn into 2^53 as a plain number, so it travels as a string.
  writer.writeUInt64('9007199254740993');
  writer.writeInt64(-7);
  writer.writeVarSlice(Uint8Array.of(1, 2));
  writer.writeVector([Uint8Array.of(3), Uint8Array.of()]);
  writer.writeVarInt(300);
  const reader = new BufferReader(writer.bytes, 1);
  expect(reader.readUInt8()).toBe(200);
  expect(reader.readUInt16()).toBe(60000);
  expect(reader.readUInt32()).toBe(4000000000);
  expect(reader.readInt32()).toBe(-5);
  expect(reader.readUInt64String()).toBe('9007199254740993');
  expect(reader.readInt64()).toBe(-7);
  expect(reader.readVarSlice()).toEqual(Uint8Array.of(1, 2));
  expect(reader.readVector()).toEqual([Uint8Array.of(3), Uint8Array.of()]);
  expect(reader.readVarInt()).toBe(300);
  expect(reader.offset).toBe(writer.offset);
});

test('nothing is read or written past the end', () => {
  const bytes = new Uint8Array(8);
  // The view shares memory with five further bytes, so a limit taken from the underlying buffer
  // instead of the view would let these calls through.
  const view = bytes.subarray(0, 3);
  const writer = new BufferWriter(view);
  expect(() => writer.writeUInt32(1)).toThrow(RangeError);
  expect(() => writer.writeUInt64(1)).toThrow(RangeError);
  expect(() => writer.writeVarSlice(new Uint8Array(5))).toThrow(RangeError);
  expect(bytes.subarray(3)).toEqual(new Uint8Array(5));
  const reader = new BufferReader(view);
  expect(() => reader.readUInt32()).toThrow(RangeError);
  expect(() => reader.readUInt64String()).toThrow(RangeError);
  expect(() => reader.readSlice(4)).toThrow(RangeError);
  // A refused read does not move the offset.
  expect(reader.offset).toBe(0);
});

test('reversing leaves its input alone', () => {
  const bytes = Uint8Array.of(1, 2, 3);
  expect(bufferutils.reverseBuffer(bytes)).toEqual(Uint8Array.of(3, 2, 1));
  expect(bytes).toEqual(Uint8Array.of(1, 2, 3));
});

test('checks accept their range and nothing else', () => {
  expect(types.UInt8(255)).toBe(true);
  expect(types.Satoshi(21e14)).toBe(true);
  expect(types.Hash160bit(new Uint8Array(20))).toBe(true);
  // A failed check throws instead of returning false, even for undefined and null.
  for (const value of [256, -1, 1.5, '1', undefined, null])
    expect(() => types.UInt8(value)).toThrow(TypeError);
  expect(() => types.Satoshi(21e14 + 1)).toThrow(TypeError);
  expect(() => types.Hash256bit(new Uint8Array(20))).toThrow('Expected 32 bytes, got 20 bytes');
});
