import type { Bytes } from '../bytes.ts';

/** Writes an integer the way scripts hold numbers: little-endian, with the sign in the topmost bit. */
export function encode(value: number): Bytes {
  const bytes: number[] = [];
  for (let rest = Math.abs(value); rest > 0; rest = Math.floor(rest / 256)) bytes.push(rest % 256);
  // The sign needs a bit of its own.
  if (bytes.length > 0 && bytes.at(-1)! > 0x7f) bytes.push(0);
  if (value < 0) bytes[bytes.length - 1]! |= 0x80;
  return Uint8Array.from(bytes);
}

export function decode(bytes: Bytes, maxLength = 4, minimal = true): number {
  const last = bytes.at(-1);
  if (last === undefined) return 0;
  if (bytes.length > maxLength) throw new Error('Script number overflow');
  if (minimal && (last & 0x7f) === 0 && ((bytes.at(-2) ?? 0) & 0x80) === 0) {
    throw new Error('Non-minimally encoded script number');
  }
  const magnitude = bytes.subarray(0, -1).reduceRight((sum, byte) => sum * 256 + byte, last & 0x7f);
  return last & 0x80 ? -magnitude : magnitude;
}
