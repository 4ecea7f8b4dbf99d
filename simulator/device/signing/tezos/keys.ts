/*
 * Writes Tezos keys, addresses, signatures and operation hashes as Base58Check text. The prefix of
 * the kind is joined to the payload before encoding, so the checksum covers both.
 */
import { blake2b } from '@noble/hashes/blake2.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { createBase58check } from '@scure/base';

const prefixes = {
  tz1: [6, 161, 159],
  edpk: [13, 15, 37, 217],
  edsig: [9, 245, 205, 134, 18],
  operation: [5, 116],
};

export const encodeTezos = (kind: keyof typeof prefixes, payload: Uint8Array): string =>
  createBase58check((bytes: Uint8Array) => sha256(bytes)).encode(
    concatBytes(Uint8Array.from(prefixes[kind]), payload),
  );

/**
 * Only the 20-byte BLAKE2b digest goes into an address, not the key itself.
 */
export const tezosAddress = (publicKey: Uint8Array): string =>
  encodeTezos('tz1', blake2b(publicKey, { dkLen: 20 }));
