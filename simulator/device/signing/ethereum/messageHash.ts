/*
 * Hashes a message as Ethereum wallets do before signing, behind a fixed prefix and its length.
 */
import { keccak_256 } from '@noble/hashes/sha3.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

/**
 * The length counts bytes, not characters: "hello" puts 5 in the prefix, a lone é in UTF-8 puts 2.
 */
export const messageHash = (message: Uint8Array): Uint8Array =>
  keccak_256(concatBytes(utf8ToBytes(`\x19Ethereum Signed Message:\n${message.length}`), message));
