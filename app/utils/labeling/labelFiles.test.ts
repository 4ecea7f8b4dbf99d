/*
 * Checks label files against node:crypto in both directions, the derived keys against fixed
 * results, and the edits against exact JSON. The constants are shared: the AES key that the first
 * test derives is the one that the files are then written and read with.
 */
import { createCipheriv, createDecipheriv } from 'node:crypto';
import { expect, test } from 'vitest';
import type { MetadataAddPayload } from '../../state/MetadataState.ts';
import { decryptAesGcm, encryptAesGcm } from './labelCipher.ts';
import { editLabels } from './labelContents.ts';
import { deriveFileKeys, deriveMetadataKey } from './labelKeys.ts';

/**
 * The bytes 0 to 31 as 64 hex digits, the same length as an AES key.
 */
const MASTER_KEY = Buffer.from(Array.from({ length: 32 }, (_, index) => index)).toString('hex');
const AES_KEY = 'e569840996d382a6d51fc9964cd5931f1b98ee862a3b1058feb34c74c3e6c54d';
const KEY = Buffer.from(AES_KEY, 'hex');
/**
 * Letters outside ASCII show that both sides take the text as UTF-8.
 */
const CONTENTS = { version: '1.0.0', walletLabel: 'Úspory 储蓄' };

test('the keys are those that Python’s hmac gives', () => {
  expect(deriveMetadataKey(MASTER_KEY, 'xpub-of-an-account')).toBe(
    '2dmxMPCsS1UDC1s2fmJw8FVtZaro3R4wXNmro9txkXuexEGyNc',
  );
  expect(deriveFileKeys(MASTER_KEY, 'xpub-of-an-account')).toEqual({
    fileName: '9fabb10899f857967687a4d42a4a082f124bb2e2b1512e5500721dea9d76d17f',
    aesKey: AES_KEY,
  });
});

test('node:crypto reads a file written here, and each has its own vector', async () => {
  const file = await encryptAesGcm(CONTENTS, AES_KEY);
  // The vector is bytes 0 to 11, the tag 12 to 27, and the ciphertext starts at 28.
  const decipher = createDecipheriv('aes-256-gcm', KEY, file.subarray(0, 12)).setAuthTag(
    file.subarray(12, 28),
  );
  expect(String(Buffer.concat([decipher.update(file.subarray(28)), decipher.final()]))).toBe(
    JSON.stringify(CONTENTS),
  );
  // AES-GCM must not use a vector twice with one key, so writing the same contents again has to
  // give another.
  expect((await encryptAesGcm(CONTENTS, AES_KEY)).subarray(0, 12)).not.toEqual(file.subarray(0, 12));
  // Half the key is 16 bytes, which AES itself would take; the check of the length refuses it.
  await expect(encryptAesGcm(CONTENTS, AES_KEY.slice(32))).rejects.toThrow('Invalid key length');
});

test('a file of node:crypto is read, but neither cut, changed nor with another key', async () => {
  const iv = Buffer.alloc(12, 7);
  const cipher = createCipheriv('aes-256-gcm', KEY, iv);
  // The tag can be had only after final(), so the text is finished before the file is put
  // together.
  const text = Buffer.concat([cipher.update(JSON.stringify(CONTENTS)), cipher.final()]);
  const file = Uint8Array.from([...iv, ...cipher.getAuthTag(), ...text]);
  expect(await decryptAesGcm(file, AES_KEY)).toEqual(CONTENTS);
  // In turn: the last byte gone, a cut within the tag, an empty file, and one bit flipped at byte
  // 30, in the ciphertext.
  for (const damaged of [
    file.slice(0, -1),
    file.slice(0, 20),
    file.slice(0, 0),
    file.with(30, file[30]! ^ 1),
  ])
    await expect(decryptAesGcm(damaged, AES_KEY)).rejects.toThrow('damaged');
  // This key has the right length, so it gets past that check and fails when the file is
  // decrypted.
  await expect(decryptAesGcm(file, MASTER_KEY)).rejects.toThrow('another key');
});

// Each string is what follows the version in the JSON. An empty wallet label leaves the version
// alone, and removing the only output label takes its transaction along.
test.each<[Partial<MetadataAddPayload>, string]>([
  [{ type: 'walletLabel', value: '' }, ''],
  [{ type: 'accountLabel' }, ',"outputLabels":{"t":{"0":"Rent"}},"addressLabels":{"a":"Anna"}'],
  [
    { type: 'outputLabel', txid: 't', outputIndex: 0 },
    ',"accountLabel":"Home","outputLabels":{},"addressLabels":{"a":"Anna"}',
  ],
  [
    { type: 'outputLabel', txid: 't', outputIndex: 1, value: 'Tip' },
    ',"accountLabel":"Home","outputLabels":{"t":{"0":"Rent","1":"Tip"}},"addressLabels":{"a":"Anna"}',
  ],
  [
    { type: 'addressLabel', defaultValue: 'a' },
    ',"accountLabel":"Home","outputLabels":{"t":{"0":"Rent"}},"addressLabels":{}',
  ],
])('the edit %j changes one entry', (edit, fields) => {
  // The fields are out of order and without a version, so the comparison of strings also proves
  // that an edit puts both right.
  const before = { addressLabels: { a: 'Anna' }, outputLabels: { t: { 0: 'Rent' } }, accountLabel: 'Home' };
  expect(JSON.stringify(editLabels(before, edit as MetadataAddPayload))).toBe(`{"version":"1.0.0"${fields}}`);
});
