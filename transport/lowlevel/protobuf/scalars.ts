/*
 * Checks and converts the values of protobuf's scalar types, in a table keyed by the type's name
 * in the schema. parseConfigure hangs an entry on each field of a scalar type; then patch checks
 * and converts a value without writing it, write makes the same check before it hands the value to
 * the writer, and read gives the value for a message object. 64-bit integers come out as a number
 * or as decimal text, depending on their size.
 */
import { type BinaryWriter, WireType } from '@bufbuild/protobuf/wire';
import { hexToBytes } from '../../utils/hex.ts';
import type { Reader } from './Reader.ts';

/** How the values of one scalar type stand in message objects and on the wire. */
export interface Scalar {
  wireType: WireType;
  /** Gives the value in the form that travels, or fails with the field's name on one of another kind. */
  patch(value: unknown, name: string): unknown;
  /**
   * The field's tag is already in the writer by then, so a refusal leaves a half-written field;
   * encode gives up its writer in that case.
   */
  write(writer: BinaryWriter, value: unknown, name: string): void;
  read(reader: Reader): unknown;
}

export const wrongKind = (name: string, expected: string) => new TypeError(`${name}: ${expected} expected`);

const patchInteger = (value: unknown, name: string): number | string => {
  if (typeof value === 'number') {
    if (Number.isSafeInteger(value)) return value;
    throw new RangeError('field value is not within safe integer range');
  }
  // Text stays text, so digits beyond the safe range aren't rounded. The pattern refuses '' and
  // '0x10', which Number would take as 0 and 16.
  if (typeof value === 'string' && /^-?\d+$/.test(value)) return value;
  throw wrongKind(name, 'a whole number');
};

const patchBoolean = (value: unknown, name: string) => {
  if (typeof value === 'boolean') return value;
  throw wrongKind(name, 'true or false');
};

const patchText = (value: unknown, name: string) => {
  if (typeof value === 'string') return value;
  throw wrongKind(name, 'text');
};

const patchBytes = (value: unknown, name: string): Uint8Array | '' => {
  // Stays '' in a patched message; write puts EMPTY in its place.
  if (value === '') return value;
  if (typeof value === 'string') {
    try {
      return hexToBytes(value);
    } catch {
      throw wrongKind(name, 'hexadecimal text');
    }
  }
  // Covers just the view's part of its buffer, without copying: a subarray(1, 2) gives one byte,
  // not the whole buffer.
  if (ArrayBuffer.isView(value)) return new Uint8Array(value.buffer, value.byteOffset, value.byteLength);
  if (value instanceof ArrayBuffer || Array.isArray(value)) return new Uint8Array(value);
  throw wrongKind(name, 'hexadecimal text or bytes');
};

const EMPTY = new Uint8Array();

const integer = (
  wireType: WireType,
  write: (writer: BinaryWriter, value: number | string) => void,
  read: (reader: Reader) => unknown,
): Scalar => ({
  wireType,
  patch: patchInteger,
  write: (writer, value, name) => write(writer, patchInteger(value, name)),
  read,
});

/** A number while it is exact, else its decimal text. */
const exact = (value: bigint | string) => {
  // Rounding can't bring a number back into the safe range: '9007199254740993' becomes
  // 9007199254740992, which isn't safe, so the text is kept.
  const number = Number(value);
  return Number.isSafeInteger(number) ? number : String(value);
};

const { Varint, Bit32, Bit64, LengthDelimited } = WireType;

export const scalars: Record<string, Scalar> = {
  bool: {
    wireType: Varint,
    patch: patchBoolean,
    write: (writer, value, name) => writer.bool(patchBoolean(value, name)),
    read: (reader) => reader.bool(),
  },
  string: {
    wireType: LengthDelimited,
    patch: patchText,
    write: (writer, value, name) => writer.string(patchText(value, name)),
    read: (reader) => reader.string(),
  },
  bytes: {
    wireType: LengthDelimited,
    patch: patchBytes,
    write: (writer, value, name) => writer.bytes(patchBytes(value, name) || EMPTY),
    read: (reader) => reader.hex(),
  },
  uint32: {
    wireType: Varint,
    patch: patchInteger,
    // The plus turns decimal text into a number; the range is left to the writer, which refuses 2
    // ** 32.
    write: (writer, value, name) => writer.uint32(+patchInteger(value, name)),
    read: (reader) => reader.uint32(),
  },
  uint64: {
    wireType: Varint,
    patch: patchInteger,
    write: (writer, value, name) => {
      const patched = patchInteger(value, name);
      // Text past the safe range may be rounded here, but then number only picks the branch:
      // writer.uint64 gets the unrounded text. A negative number goes there too and is refused.
      const number = +patched;
      // Small amounts are the same bytes without the detour over a big integer.
      if (number >= 0 && number <= 0xffffffff) writer.uint32(number);
      else writer.uint64(patched);
    },
    read: (reader) => exact(reader.uint64()),
  },
  int32: integer(
    Varint,
    (writer, value) => writer.int32(+value),
    (reader) => reader.int32(),
  ),
  sint32: integer(
    Varint,
    (writer, value) => writer.sint32(+value),
    (reader) => reader.sint32(),
  ),
  int64: integer(
    Varint,
    (writer, value) => writer.int64(value),
    (reader) => exact(reader.int64()),
  ),
  sint64: integer(
    Varint,
    (writer, value) => writer.sint64(value),
    (reader) => exact(reader.sint64()),
  ),
  fixed32: integer(
    Bit32,
    (writer, value) => writer.fixed32(+value),
    (reader) => reader.fixed32(),
  ),
  sfixed32: integer(
    Bit32,
    (writer, value) => writer.sfixed32(+value),
    (reader) => reader.sfixed32(),
  ),
  fixed64: integer(
    Bit64,
    (writer, value) => writer.fixed64(value),
    (reader) => exact(reader.fixed64()),
  ),
  sfixed64: integer(
    Bit64,
    (writer, value) => writer.sfixed64(value),
    (reader) => exact(reader.sfixed64()),
  ),
  float: integer(
    Bit32,
    (writer, value) => writer.float(+value),
    (reader) => reader.float(),
  ),
  double: integer(
    Bit64,
    (writer, value) => writer.double(+value),
    (reader) => reader.double(),
  ),
};

/**
 * Own keys only, or names like toString would count as types.
 */
export const isPrimitiveField = (type: string) => Object.hasOwn(scalars, type);
