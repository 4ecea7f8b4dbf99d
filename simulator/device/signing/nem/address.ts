/*
 * Provides NEM's variant of Ed25519 signatures and turns public keys into NEM addresses.
 */
import { eddsa } from '@noble/curves/abstract/edwards.js';
import { ed25519 } from '@noble/curves/ed25519.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { keccak_256, keccak_512 } from '@noble/hashes/sha3.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { base32nopad } from '@scure/base';

/** The curve's usual signatures, with the hash that was to become SHA-3. */
export const nemSignatures = eddsa(ed25519.Point, keccak_512, {
  // The usual Ed25519 clamping, which has to be given along with a custom hash: 255 becomes 248 in
  // the first byte and 127 in the last.
  adjustScalarBytes: (bytes: Uint8Array) => {
    const [first, last] = [bytes[0]!, bytes[31]!];
    return Uint8Array.of(first & 248, ...bytes.slice(1, 31), (last & 127) | 64);
  },
});

/**
 * 1 network byte, 20 of hash and 4 of checksum make 25 bytes, exactly 40 base32 characters without
 * padding.
 */
export const nemAddress = (publicKey: Uint8Array, network: number): string => {
  const payload = concatBytes(Uint8Array.of(network), ripemd160(keccak_256(publicKey)));
  return base32nopad.encode(concatBytes(payload, keccak_256(payload).slice(0, 4)));
};
