import { ed25519 } from '@noble/curves/ed25519.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import type { Conversation } from '../conversation.ts';

export interface Ed25519Key {
  secretKey: Uint8Array;
  publicKey: Uint8Array;
  chainCode: Uint8Array;
}

const hardened = 0x80000000;

/** SLIP-0010, which knows only hardened levels: a path with others gives the keys of its hardened twin. */
export const openEd25519 = async (device: Conversation) => {
  const seed = await device.seed();
  return (path: readonly number[]): Ed25519Key => {
    let node = hmac(sha512, utf8ToBytes('ed25519 seed'), seed);
    for (const level of path) {
      const index = new Uint8Array(4);
      new DataView(index.buffer).setUint32(0, (level | hardened) >>> 0);
      node = hmac(sha512, node.slice(32), concatBytes(Uint8Array.of(0), node.slice(0, 32), index));
    }
    const secretKey = node.slice(0, 32);
    return { secretKey, publicKey: ed25519.getPublicKey(secretKey), chainCode: node.slice(32) };
  };
};
