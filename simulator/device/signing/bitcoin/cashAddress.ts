/*
 * Encodes and decodes cash addresses: a prefix, then a version byte and a hash in five-bit groups,
 * closed by a checksum of eight characters that also covers the prefix.
 */
import { bech32 } from '@scure/base';

const alphabet = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
const generators = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];

const checksum = (values: number[]): bigint => {
  // The state has 40 bits, more than number bit operations can hold, hence bigint.
  let state = 1n;
  for (const value of values) {
    const top = state >> 35n;
    state = ((state & 0x07ffffffffn) << 5n) ^ BigInt(value);
    generators.forEach((generator, i) => {
      if ((top >> BigInt(i)) & 1n) state ^= generator;
    });
  }
  return state ^ 1n;
};

/**
 * Keeps the low five bits of each character, so 'b' (98) gives 2; the 0 parts prefix from payload.
 */
const prefixValues = (prefix: string) => [...prefix].map((char) => char.charCodeAt(0) & 31).concat(0);

/** Type 0 pays to a key's hash, type 1 to a script's. */
export const encodeCashAddress = (prefix: string, type: 0 | 1, hash: Uint8Array): string => {
  const payload = bech32.toWords(Uint8Array.of(type << 3, ...hash));
  // The eight zeros hold the places that the checksum will fill.
  const sum = checksum([...prefixValues(prefix), ...payload, 0, 0, 0, 0, 0, 0, 0, 0]);
  const tail = Array.from({ length: 8 }, (_, i) => Number((sum >> BigInt(5 * (7 - i))) & 31n));
  return `${prefix}:${[...payload, ...tail].map((value) => alphabet[value]).join('')}`;
};

export const decodeCashAddress = (
  prefix: string,
  address: string,
): { type: number; hash: Uint8Array } | undefined => {
  const text = address.toLowerCase().replace(`${prefix}:`, '');
  const values = [...text].map((char) => alphabet.indexOf(char));
  // With its checksum included, an intact address sums to 0.
  if (values.includes(-1) || checksum([...prefixValues(prefix), ...values]) !== 0n) return undefined;
  const [version = 0, ...hash] = bech32.fromWords(values.slice(0, -8));
  return hash.length === 20 && (version === 0 || version === 8)
    ? { type: version >> 3, hash: Uint8Array.from(hash) }
    : undefined;
};
