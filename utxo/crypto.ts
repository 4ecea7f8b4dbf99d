/*
 * Gathers the hash functions and their compositions in one place. In a composition the inner hash
 * runs first, so hash160 is the 20-byte RIPEMD-160 of a SHA-256 digest.
 */
import { blake256 } from '@noble/hashes/blake1.js';
import { hmac } from '@noble/hashes/hmac.js';
import { ripemd160, sha1 } from '@noble/hashes/legacy.js';
import { sha256, sha512 } from '@noble/hashes/sha2.js';
import type { Bytes } from './bytes.ts';

export { blake256, ripemd160, sha1, sha256 };

export const hash160 = (data: Bytes): Bytes => ripemd160(sha256(data));
export const hash160blake256 = (data: Bytes): Bytes => ripemd160(blake256(data));
export const hash256 = (data: Bytes): Bytes => sha256(sha256(data));
export const hmacSHA512 = (key: Bytes, data: Bytes): Bytes => hmac(sha512, key, data);
