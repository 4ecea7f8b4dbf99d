import { concatBytes } from '@noble/hashes/utils.js';

/** The bytes of an unsigned (or two's complement) number, least significant first. */
const little =
  (size: number) =>
  (value: number | bigint): Uint8Array => {
    const bytes = new Uint8Array(size);
    let rest = BigInt(value);
    for (let i = 0; i < size; i += 1) {
      bytes[i] = Number(rest & 0xffn);
      rest >>= 8n;
    }
    return bytes;
  };

export const u8 = little(1);
export const u16 = little(2);
export const u32 = little(4);
export const u64 = little(8);

export const varint = (value: number): Uint8Array => {
  if (value < 0xfd) return u8(value);
  return value <= 0xffff ? concatBytes(u8(0xfd), u16(value)) : concatBytes(u8(0xfe), u32(value));
};

export const withLength = (bytes: Uint8Array): Uint8Array => concatBytes(varint(bytes.length), bytes);

export const reversed = (bytes: Uint8Array): Uint8Array => Uint8Array.from(bytes).reverse();

export const equal = (a: Uint8Array, b: Uint8Array): boolean =>
  a.length === b.length && a.every((byte, i) => byte === b[i]);

/** A 64-bit field, in whichever form the codec gives it. */
export const toBigInt = (value: unknown): bigint => BigInt(String(value ?? 0));
