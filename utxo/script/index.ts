/*
 * Gathers the script tools in one place and adds a check of public keys.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { Bytes } from '../bytes.ts';

export type { Chunk, Script } from './chunks.ts';
export { compile, decompile, fromASM, isPushOnly, toASM, toStack } from './chunks.ts';
export * as number from './number.ts';
export { OPS, REVERSE_OPS } from './ops.ts';
export * as signature from './signature.ts';
export { isCanonicalScriptSignature, isDefinedHashType } from './signature.ts';

/**
 * Compressed and uncompressed keys both pass; anything but bytes gives false.
 */
export const isCanonicalPubKey = (bytes: Bytes): boolean =>
  bytes instanceof Uint8Array && secp256k1.utils.isValidPublicKey(bytes);
