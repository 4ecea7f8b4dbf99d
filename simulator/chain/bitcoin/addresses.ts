/*
 * Converts between addresses and output scripts, in both directions, for the formats a coin may
 * use: Base58Check, segwit and cash addresses. The coin's settings decide which prefixes and
 * version bytes count. A text goes through the formats in turn until one yields a script; on the
 * way back, the bytes of the script select the format. Both directions answer undefined when
 * nothing fits, which callers use to tell addresses from other texts.
 */
import { createHash } from 'node:crypto';
import { bech32, bech32m, createBase58check } from '@scure/base';
import type { BitcoinCoin } from '../coins.ts';

const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest();
/**
 * The library hashes twice by itself, so it is given plain SHA-256.
 */
const base58 = createBase58check(sha256);

export const hash160 = (bytes: Uint8Array): Buffer => createHash('ripemd160').update(sha256(bytes)).digest();

/**
 * The length 20 is written out in the first two, so they need a hash of exactly 20 bytes. Witness
 * version 0 is the opcode 0, while 1 to 16 become 0x51 to 0x60.
 */
export const scripts = {
  toKeyHash: (hash: Uint8Array) => Buffer.from([0x76, 0xa9, 20, ...hash, 0x88, 0xac]),
  toScriptHash: (hash: Uint8Array) => Buffer.from([0xa9, 20, ...hash, 0x87]),
  toWitness: (version: number, program: Uint8Array) =>
    Buffer.from([version === 0 ? 0 : 0x50 + version, program.length, ...program]),
};

/**
 * Some coins have versions of two bytes: 0x1cb8 becomes 0x1c and 0xb8.
 */
const versionBytes = (version: number) => (version > 0xff ? [version >> 8, version & 0xff] : [version]);

/** The check value of cash addresses: a BCH code over groups of five bits. */
const cashCheck = (groups: number[]): bigint => {
  const generators = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];
  let check = 1n;
  for (const group of groups) {
    // The check value has 40 bits. The upper five are taken out before the shift and decide which
    // generators are mixed in.
    const top = check >> 35n;
    check = ((check & 0x07ffffffffn) << 5n) ^ BigInt(group);
    generators.forEach((generator, bit) => {
      if ((top >> BigInt(bit)) & 1n) check ^= generator;
    });
  }
  return check ^ 1n;
};

const CASH_LETTERS = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
/**
 * The low five bits of each letter and a zero as separator go into the check value, so an address
 * fails under another prefix.
 */
const cashPrefix = (prefix: string) => [...[...prefix].map((letter) => letter.charCodeAt(0) & 31), 0];

const toCashAddress = (prefix: string, kind: 0 | 8, hash: Uint8Array): string => {
  // The kind and the hash are 21 bytes or 168 bits, which make 34 groups of five with padding.
  // With 8 groups of check value that is the 42 that fromCashAddress expects.
  const groups = bech32.toWords(Uint8Array.from([kind, ...hash]));
  // The eight zeros hold the place of the check value while it is computed.
  const check = cashCheck([...cashPrefix(prefix), ...groups, 0, 0, 0, 0, 0, 0, 0, 0]);
  const tail = Array.from({ length: 8 }, (_, i) => Number((check >> BigInt(5 * (7 - i))) & 31n));
  return `${prefix}:${[...groups, ...tail].map((group) => CASH_LETTERS[group]).join('')}`;
};

const fromCashAddress = (prefix: string, address: string): Buffer | undefined => {
  // The prefix may be left out, but it still counts in the check value.
  const text = address.startsWith(`${prefix}:`) ? address.slice(prefix.length + 1) : address;
  const groups = [...text].map((letter) => CASH_LETTERS.indexOf(letter));
  // Over a complete address the check value comes to 0. An index of -1 is a letter outside of the
  // alphabet, upper case included.
  if (groups.length !== 42 || groups.includes(-1) || cashCheck([...cashPrefix(prefix), ...groups]) !== 0n) {
    return undefined;
  }
  const [kind, ...hash] = bech32.fromWords(groups.slice(0, -8));
  if (kind === 0) return scripts.toKeyHash(Uint8Array.from(hash));
  return kind === 8 ? scripts.toScriptHash(Uint8Array.from(hash)) : undefined;
};

const fromSegwitAddress = (prefix: string, address: string): Buffer | undefined => {
  for (const code of [bech32, bech32m]) {
    const decoded = code.decodeUnsafe(address);
    if (!decoded || decoded.prefix !== prefix) continue;
    const [version, ...words] = decoded.words;
    const program = code.fromWordsUnsafe(words);
    // Version 0 must be written in bech32 and later versions in bech32m; the other pairing is no
    // address.
    if (version === undefined || !program || (version === 0) !== (code === bech32)) continue;
    // A program of version 0 is a key hash of 20 bytes or a script hash of 32. Later versions may
    // have 2 to 40 bytes.
    const fits = version === 0 ? program.length === 20 || program.length === 32 : program.length >= 2;
    if (version <= 16 && fits && program.length <= 40) return scripts.toWitness(version, program);
  }
  return undefined;
};

const fromBase58Address = (coin: BitcoinCoin, address: string): Buffer | undefined => {
  let bytes: Uint8Array;
  try {
    bytes = base58.decode(address);
  } catch {
    return undefined;
  }
  const hash = bytes.subarray(bytes.length - 20);
  // All before the last 20 bytes is the version, joined to text for comparing. With 20 bytes or
  // fewer it is empty and matches nothing.
  const version = [...bytes.subarray(0, -20)].join();
  if (version === versionBytes(coin.pubKeyHash).join()) return scripts.toKeyHash(hash);
  return version === versionBytes(coin.scriptHash).join() ? scripts.toScriptHash(hash) : undefined;
};

/** The output script that pays an address; nothing when the coin has no such address. */
export const toScript = (coin: BitcoinCoin, address: string): Buffer | undefined =>
  (coin.bech32 && fromSegwitAddress(coin.bech32, address)) ||
  (coin.cashAddress && fromCashAddress(coin.cashAddress, address)) ||
  fromBase58Address(coin, address);

/** The address that a script pays; nothing for scripts without one. */
export const toAddress = (coin: BitcoinCoin, script: Buffer): string | undefined => {
  const text = script.toString('hex');
  const keyHash = /^76a914(.{40})88ac$/.exec(text)?.[1];
  const scriptHash = /^a914(.{40})87$/.exec(text)?.[1];
  const hash = keyHash ?? scriptHash;
  if (hash) {
    const bytes = Buffer.from(hash, 'hex');
    // Such coins also accept Base58 addresses in toScript but get the cash form back here.
    if (coin.cashAddress) return toCashAddress(coin.cashAddress, keyHash ? 0 : 8, bytes);
    const version = keyHash ? coin.pubKeyHash : coin.scriptHash;
    return base58.encode(Uint8Array.from([...versionBytes(version), ...bytes]));
  }
  // An empty script counts as opcode 0xff, which gives 175 and falls out of the range of versions.
  const opcode = script[0] ?? 0xff;
  const version = opcode === 0 ? 0 : opcode - 0x50;
  if (!coin.bech32 || version < 0 || version > 16 || script[1] !== script.length - 2) return undefined;
  const code = version === 0 ? bech32 : bech32m;
  return code.encode(coin.bech32, [version, ...code.toWords(script.subarray(2))]);
};
