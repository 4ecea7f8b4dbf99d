import { bech32 } from '@scure/base';
import type { Bytes } from './bytes.ts';

const ALPHABET = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
const GENERATORS = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];

/** Each legacy version with its prefix and the type byte of a 20-byte hash. */
const FORMS = [
  { version: 0, prefix: 'bitcoincash', type: 0 },
  { version: 5, prefix: 'bitcoincash', type: 8 },
  { version: 111, prefix: 'bchtest', type: 0 },
  { version: 196, prefix: 'bchtest', type: 8 },
];

function checksum(prefix: string, words: number[]): bigint {
  let sum = 1n;
  const letters = Array.from(prefix, (letter) => letter.charCodeAt(0) & 31);
  for (const word of [...letters, 0, ...words]) {
    const top = sum >> 35n;
    sum = ((sum & 0x07ffffffffn) << 5n) ^ BigInt(word);
    for (const [bit, generator] of GENERATORS.entries()) {
      if ((top >> BigInt(bit)) & 1n) sum ^= generator;
    }
  }
  return sum ^ 1n;
}

/** The cash address of a 20-byte hash under one of the four legacy versions. */
export function encodeCashAddress(hash: Bytes, version: number): string {
  const form = FORMS.find((known) => known.version === version);
  if (!form || hash.length !== 20) throw new Error(`No cash address for version ${version}`);
  const words = bech32.toWords(Uint8Array.of(form.type, ...hash));
  const sum = checksum(form.prefix, [...words, 0, 0, 0, 0, 0, 0, 0, 0]);
  const sumWords = Array.from({ length: 8 }, (_, i) => Number((sum >> BigInt(35 - 5 * i)) & 31n));
  return `${form.prefix}:${[...words, ...sumWords].map((word) => ALPHABET[word]).join('')}`;
}

/** Reads a cash address with or without its prefix, all in lower or all in upper case. */
export function decodeCashAddress(text: string): { version: number; hash: Bytes } {
  const lower = text.toLowerCase();
  if (text !== lower && text !== text.toUpperCase()) throw new Error(`${text} mixes upper and lower case`);
  const colon = lower.indexOf(':');
  const words = Array.from(lower.slice(colon + 1), (letter) => ALPHABET.indexOf(letter));
  // 21 bytes in 34 words, and a checksum of 8
  if (words.length !== 42 || words.includes(-1)) throw new Error(`${text} is not in the cash address format`);
  const prefix = ['bitcoincash', 'bchtest'].find(
    (known) => (colon < 0 || known === lower.slice(0, colon)) && checksum(known, words) === 0n,
  );
  if (!prefix) throw new Error(`${text} has a wrong prefix or checksum`);
  const [type, ...hash] = bech32.fromWords(words.slice(0, 34));
  const form = FORMS.find((known) => known.prefix === prefix && known.type === type);
  if (!form) throw new Error(`${text} has an unknown address type`);
  return { version: form.version, hash: Uint8Array.from(hash) };
}
