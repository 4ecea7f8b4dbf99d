/*
 * Turns payloads into base58 text with a four-byte checksum and back, and addresses into version
 * and hash. The network picks the path: Decred uses a double BLAKE-256, Bitcoin Cash addresses go
 * to the cash address codec, and the rest use `hash256`. `encodeAddress` and `decodeAddress`
 * handle the version bytes on top of the generic `encode` and `decode`.
 */
import { base58 } from '@scure/base';
import { type Bytes, equalBytes, plain } from './bytes.ts';
import { decodeCashAddress, encodeCashAddress } from './cashaddr.ts';
import { blake256, hash256 } from './crypto.ts';
import { bitcoin, isNetworkType, type Network } from './networks.ts';

type Hash = (data: Bytes) => Bytes;

const doubleBlake256: Hash = (data) => blake256(blake256(data));

function withChecksum(payload: Bytes, hash: Hash): Bytes {
  const bytes = new Uint8Array(payload.length + 4);
  bytes.set(payload);
  bytes.set(hash(payload).subarray(0, 4), payload.length);
  return bytes;
}

function withoutChecksum(bytes: Bytes, hash: Hash): Bytes {
  // Input under four bytes gives an empty payload, whose four checksum bytes can't equal the
  // shorter rest, so it is refused as well.
  const end = Math.max(bytes.length - 4, 0);
  const payload = plain(bytes).slice(0, end);
  if (!equalBytes(hash(payload).subarray(0, 4), bytes.subarray(end))) throw new Error('invalid checksum');
  return payload;
}

export function encode(payload: Bytes, network: Network = bitcoin): string {
  if (isNetworkType('decred', network)) return encodeBlake256(payload);
  return base58.encode(withChecksum(payload, hash256));
}

export function decode(text: string, network: Network = bitcoin): Bytes {
  if (isNetworkType('decred', network)) return decodeBlake256(text);
  return withoutChecksum(base58.decode(text), hash256);
}

export const encodeBlake256 = (payload: Bytes): string =>
  base58.encode(withChecksum(payload, doubleBlake256));

/** Reads a Decred address: two bytes of version, a 20-byte hash and the checksum. */
export function decodeBlake256(text: string): Bytes {
  const bytes = base58.decode(text);
  if (bytes.length !== 26) throw new Error(`${text} invalid address length`);
  try {
    return decodeBlake(bytes);
  } catch (error) {
    throw new Error(`${text} ${(error as Error).message}`);
  }
}

/** Reads a Decred extended key. */
export const decodeBlake256Key = (text: string): Bytes => decodeBlake(base58.decode(text));

/**
 * Takes bytes that are already out of base58. The address and key readers share it; only the
 * address reader checks the length first.
 */
export const decodeBlake = (bytes: Bytes): Bytes => withoutChecksum(bytes, doubleBlake256);

export function encodeAddress(hash: Bytes, version: number, network: Network = bitcoin): string {
  if (isNetworkType('bitcoinCash', network)) return encodeCashAddress(hash, version);
  const payload = new Uint8Array(hash.length + (version > 0xff ? 2 : 1));
  // A version above 255 is split, high byte first: 0x1cb8 becomes 1c b8, as the array keeps just
  // the low byte of the second assignment.
  payload[0] = version > 0xff ? version >> 8 : version;
  if (version > 0xff) payload[1] = version;
  payload.set(hash, payload.length - hash.length);
  return encode(payload, network);
}

export function decodeAddress(text: string, network: Network = bitcoin): { version: number; hash: Bytes } {
  if (isNetworkType('bitcoinCash', network)) {
    try {
      return decodeCashAddress(text);
    } catch (error) {
      // Valid base58 with a one-byte version gets this clearer message; for other text the cash
      // decoder's error passes through.
      if (isLegacyAddress(text)) throw new Error(`${text} is not a cash address`);
      throw error;
    }
  }
  const payload = decode(text, network);
  if (payload.length < 21) throw new TypeError(`${text} is too short`);
  if (payload.length > 22) throw new TypeError(`${text} is too long`);
  // The length tells the size of the version, as the hash takes 20 bytes: 22 bytes that begin with
  // 1c b8 give 28 * 256 + 184 = 7352.
  return payload.length === 22
    ? { version: payload[0]! * 256 + payload[1]!, hash: payload.slice(2) }
    : { version: payload[0]!, hash: payload.slice(1) };
}

function isLegacyAddress(text: string): boolean {
  try {
    // Leaves out the network on purpose of the checksum: the default one is read with `hash256`
    // and not as a cash address.
    return decode(text).length === 21;
  } catch {
    return false;
  }
}
