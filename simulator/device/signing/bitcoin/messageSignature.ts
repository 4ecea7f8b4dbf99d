import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { withLength } from '../bytes.ts';
import { type Coin, coinHash } from './coins.ts';
import type { ScriptKind } from './script.ts';

export const messageHash = (coin: Coin, message: Uint8Array): Uint8Array =>
  coinHash(coin, concatBytes(withLength(utf8ToBytes(coin.messageHeader)), withLength(message)));

/** The first byte of a signature: this, for the address kind, and which of the possible keys signed. */
export const signatureHeaders: Partial<Record<ScriptKind, number>> = { legacy: 31, nested: 35, native: 39 };
