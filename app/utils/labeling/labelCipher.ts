import { concatBytes, hexToBytes } from '@noble/hashes/utils.js';

// A label file is the vector, the tag and the ciphertext, in this order. Web Crypto has the tag at the end.

export type FileBytes = Uint8Array<ArrayBuffer>;

const IV_LENGTH = 12;
const TAG_LENGTH = 16;
const HEADER_LENGTH = IV_LENGTH + TAG_LENGTH;

const importKey = (aesKey: string, usage: KeyUsage) => {
  if (aesKey.length !== 64) throw new Error('Invalid key length');
  return crypto.subtle.importKey('raw', hexToBytes(aesKey), 'AES-GCM', false, [usage]);
};

export const encryptAesGcm = async (contents: object, aesKey: string): Promise<FileBytes> => {
  const key = await importKey(aesKey, 'encrypt');
  const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH));
  const text = new TextEncoder().encode(JSON.stringify(contents));
  const sealed = new Uint8Array(await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, text));
  return concatBytes(iv, sealed.subarray(-TAG_LENGTH), sealed.subarray(0, -TAG_LENGTH));
};

export const decryptAesGcm = async (file: FileBytes, aesKey: string): Promise<unknown> => {
  const key = await importKey(aesKey, 'decrypt');
  const iv = file.subarray(0, IV_LENGTH);
  const sealed = concatBytes(file.subarray(HEADER_LENGTH), file.subarray(IV_LENGTH, HEADER_LENGTH));
  try {
    return JSON.parse(
      new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed)),
    );
  } catch {
    // The cipher's own error has no text, and the parser's would quote labels.
    throw new Error('The label file is damaged, or was written with another key');
  }
};
