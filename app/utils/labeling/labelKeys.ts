import { hmac } from '@noble/hashes/hmac.js';
import { sha256, sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { bs58check } from '@orvel/utxo';

// The keys of SLIP-0015. They are synchronous, since an account gets its own on the way to the reducers.

/** What the device is asked to encrypt: its answer is the master key. */
export const MASTER_KEY_REQUEST = {
  path: "m/10015'/0'",
  key: 'Enable labeling?',
  value: 'fedcba98765432108660697401caacbebabedd44030399629041111931dabfbc',
  encrypt: true,
  askOnEncrypt: true,
  askOnDecrypt: true,
};

const FILE_KEY_MESSAGE = hexToBytes('8660697401caacbebabedd4403039962');

export interface LabelFileKeys {
  /** Without the extension. */
  fileName: string;
  aesKey: string;
}

export const deriveMetadataKey = (masterKey: string, message: string): string =>
  bs58check.encode(hmac(sha256, hexToBytes(masterKey), utf8ToBytes(message)));

const deriveHmac = (key: string) => hmac(sha512, utf8ToBytes(key), FILE_KEY_MESSAGE);

export const deriveFilename = (key: string): string => bytesToHex(deriveHmac(key).subarray(0, 32));

export const deriveAesKey = (key: string): string => bytesToHex(deriveHmac(key).subarray(32));

/** @param owner an account's public key, or the address that tells a wallet */
export const deriveFileKeys = (masterKey: string, owner: string): LabelFileKeys => {
  const key = deriveMetadataKey(masterKey, owner);
  return { fileName: deriveFilename(key), aesKey: deriveAesKey(key) };
};
