/*
 * Reads and writes little-endian integers, variable-length counts and script push lengths at given
 * offsets in a byte string. The wider forms are built from 32-bit halves, because bitwise
 * operators in the language work on 32 bits only. Values go through plain numbers as long as these
 * are exact, and through BigInt beyond that. Range checks come before the bytes are changed, so a
 * refused value leaves them as they were.
 */
import { type Bytes, plain } from './bytes.ts';

const TWO_16 = 2 ** 16;
const TWO_32 = 2 ** 32;

/** Reads and writes past the end of a byte string are silent in the language, so each one is checked. */
export function assertInside(bytes: Bytes, offset: number, size: number): void {
  if (offset >= 0 && offset + size <= bytes.length) return;
  throw new RangeError(`${size} bytes at offset ${offset} go past the end of ${bytes.length} bytes`);
}

/**
 * The limit is inclusive. The order matters for the message only: -1.5 is reported as negative,
 * not as fractional.
 */
export function verifuint(value: unknown, max: number): asserts value is number {
  if (typeof value !== 'number') throw new Error('cannot write a non-number as a number');
  if (value < 0) throw new Error('specified a negative value for writing an unsigned value');
  if (value > max) throw new Error('value out of range');
  // Catches NaN too, which passes the comparisons above.
  if (Math.floor(value) !== value) throw new Error('value has a fractional component');
}

export function readUInt16LE(bytes: Bytes, offset: number): number {
  assertInside(bytes, offset, 2);
  return bytes[offset]! | (bytes[offset + 1]! << 8);
}

export function readInt32LE(bytes: Bytes, offset: number): number {
  assertInside(bytes, offset, 4);
  // The shift by 24 reaches the sign bit, so ff ff ff ff reads as -1.
  return bytes[offset]! | (bytes[offset + 1]! << 8) | (bytes[offset + 2]! << 16) | (bytes[offset + 3]! << 24);
}

/**
 * The unsigned shift by zero reinterprets the same 32 bits: -1 becomes 4294967295.
 */
export const readUInt32LE = (bytes: Bytes, offset: number): number => readInt32LE(bytes, offset) >>> 0;

/** Writes the lowest bytes of a whole number, negative ones in two's complement. */
export function writeLE(bytes: Bytes, value: number, offset: number, size: 1 | 2 | 4): void {
  assertInside(bytes, offset, size);
  // The shift first reduces the value to 32 bits, and storing keeps the lowest 8 bits of each
  // step. 0x1234 with size 2 is written as 34 12. Higher bits are dropped without an error, so
  // range checks belong to the callers.
  for (let i = 0; i < size; i++) bytes[offset + i] = value >> (8 * i);
}

export function readUInt64LE(bytes: Bytes, offset: number): number {
  assertInside(bytes, offset, 8);
  // Above 53 bits this sum may be rounded, but it then still exceeds the largest safe integer, so
  // the next check throws.
  const value = readUInt32LE(bytes, offset + 4) * TWO_32 + readUInt32LE(bytes, offset);
  verifuint(value, Number.MAX_SAFE_INTEGER);
  return value;
}

export function readUInt64LEasString(bytes: Bytes, offset: number): string {
  assertInside(bytes, offset, 8);
  // With the high half below 2 ** 21 the whole value is below 2 ** 53, and the plain sum is exact.
  const high = readUInt32LE(bytes, offset + 4);
  const low = readUInt32LE(bytes, offset);
  // Amounts hardly ever need more than 53 bits, and plain numbers are much faster.
  return high < 2 ** 21 ? String(high * TWO_32 + low) : String((BigInt(high) << 32n) | BigInt(low));
}

export function readInt64LE(bytes: Bytes, offset: number): number {
  assertInside(bytes, offset, 8);
  // Only the high half is signed. Eight ff bytes give -1 * 2 ** 32 + 4294967295, which is -1.
  return readInt32LE(bytes, offset + 4) * TWO_32 + readUInt32LE(bytes, offset);
}

export function writeUInt64LE(bytes: Bytes, value: number, offset: number): number {
  verifuint(value, Number.MAX_SAFE_INTEGER);
  assertInside(bytes, offset, 8);
  // Writes the low half alone, since writeLE drops everything above 32 bits.
  writeLE(bytes, value, offset, 4);
  // Division is needed here because a shift would lose the high half. 2 ** 32 + 5 is written as
  // low 5 and high 1.
  writeLE(bytes, Math.floor(value / TWO_32), offset + 4, 4);
  return offset + 8;
}

/**
 * Serves signed and unsigned values alike, as both have the same 64-bit pattern; -1n gives eight
 * ff bytes. Callers check the range first, because excess bits would be cut off here.
 */
function writeBigInt(bytes: Bytes, value: bigint, offset: number): number {
  assertInside(bytes, offset, 8);
  writeLE(bytes, Number(BigInt.asIntN(32, value)), offset, 4);
  writeLE(bytes, Number(BigInt.asIntN(32, value >> 32n)), offset + 4, 4);
  return offset + 8;
}

export function writeUInt64LEasString(bytes: Bytes, value: number | string, offset: number): number {
  if (typeof value === 'number') return writeUInt64LE(bytes, value, offset);
  if (!/^\d+$/.test(value)) throw new TypeError(`Expected decimal digits, got ${value}`);
  // Rounding cannot bring a too large text under the limit: 9007199254740993 becomes
  // 9007199254740992, which is still above it and takes the BigInt path.
  const number = Number(value);
  if (number <= Number.MAX_SAFE_INTEGER) return writeUInt64LE(bytes, number, offset);
  const integer = BigInt(value);
  // Wrapping to 64 bits changes just the values that do not fit; 2 ** 64 would become 0.
  if (integer !== BigInt.asUintN(64, integer)) throw new Error('value out of range');
  return writeBigInt(bytes, integer, offset);
}

export function writeInt64LE(bytes: Bytes, value: number | string, offset: number): number {
  // Testing the text form also refuses numbers such as 1.5 or 1e21, which is printed with an
  // exponent.
  if (!/^-?\d+$/.test(String(value))) throw new TypeError(`Expected a whole number, got ${value}`);
  const integer = BigInt(value);
  if (integer !== BigInt.asIntN(64, integer)) throw new Error('value out of range');
  return writeBigInt(bytes, integer, offset);
}

/**
 * The first byte holds values up to 252 itself; 253 to 255 announce 2, 4 or 8 more bytes. So 252
 * takes 1 byte, 253 takes 3 and 65536 takes 5.
 */
export function varIntSize(value: number): number {
  if (value < 0xfd) return 1;
  if (value < TWO_16) return 3;
  return value < TWO_32 ? 5 : 9;
}

export function readVarInt(bytes: Bytes, offset: number): { number: number; size: number } {
  assertInside(bytes, offset, 1);
  const first = bytes[offset]!;
  if (first < 0xfd) return { number: first, size: 1 };
  const [read, size] =
    first === 0xfd
      ? ([readUInt16LE, 3] as const)
      : first === 0xfe
        ? ([readUInt32LE, 5] as const)
        : ([readUInt64LE, 9] as const);
  const number = read(bytes, offset + 1);
  // A transaction with a longer form in it would get another id when it is written again.
  if (varIntSize(number) !== size) throw new Error('varint is not in its shortest form');
  return { number, size };
}

/**
 * Returns the number of bytes written, whereas writeUInt64LE returns the next offset.
 */
export function writeVarInt(bytes: Bytes, value: number, offset: number): number {
  verifuint(value, Number.MAX_SAFE_INTEGER);
  const size = varIntSize(value);
  assertInside(bytes, offset, size);
  if (size > 1) bytes[offset] = size === 3 ? 0xfd : size === 5 ? 0xfe : 0xff;
  if (size === 1) writeLE(bytes, value, offset, 1);
  else if (size === 3) writeLE(bytes, value, offset + 1, 2);
  else if (size === 5) writeLE(bytes, value, offset + 1, 4);
  else writeUInt64LE(bytes, value, offset + 1);
  return size;
}

const OP_PUSHDATA1 = 0x4c;
const OP_PUSHDATA2 = 0x4d;
const OP_PUSHDATA4 = 0x4e;

/**
 * Lengths up to 75 are their own opcode. 76 to 255 need one extra length byte, 256 to 65535 need
 * two, and larger ones four.
 */
export function pushDataSize(length: number): number {
  if (length < OP_PUSHDATA1) return 1;
  if (length < 0x100) return 2;
  return length < TWO_16 ? 3 : 5;
}

export function writePushDataInt(bytes: Bytes, length: number, offset: number): number {
  verifuint(length, 0xffffffff);
  const size = pushDataSize(length);
  assertInside(bytes, offset, size);
  if (size > 1) bytes[offset] = size === 2 ? OP_PUSHDATA1 : size === 3 ? OP_PUSHDATA2 : OP_PUSHDATA4;
  if (size === 1) writeLE(bytes, length, offset, 1);
  else writeLE(bytes, length, offset + 1, size === 2 ? 1 : size === 3 ? 2 : 4);
  return size;
}

/** Reads a push opcode and its length; nothing when the bytes end inside the length. */
export function readPushDataInt(
  bytes: Bytes,
  offset: number,
): { opcode: number; number: number; size: number } | undefined {
  assertInside(bytes, offset, 1);
  const opcode = bytes[offset]!;
  if (opcode < OP_PUSHDATA1) return { opcode, number: opcode, size: 1 };
  const size = opcode === OP_PUSHDATA1 ? 2 : opcode === OP_PUSHDATA2 ? 3 : 5;
  // Ends quietly here, since the readers below would throw on a length that is cut short.
  if (offset + size > bytes.length) return undefined;
  if (size === 2) return { opcode, number: bytes[offset + 1]!, size };
  return { opcode, number: (size === 3 ? readUInt16LE : readUInt32LE)(bytes, offset + 1), size };
}

export const cloneBuffer = (bytes: Bytes): Bytes => plain(bytes).slice();

/**
 * Reversal works in place, so it is done on a clone. Empty input is returned as the same object.
 */
export const reverseBuffer = (bytes: Bytes): Bytes =>
  bytes.length === 0 ? bytes : cloneBuffer(bytes).reverse();
