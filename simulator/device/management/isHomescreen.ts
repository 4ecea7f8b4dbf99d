import { inflateRawSync } from 'node:zlib';
import type { Model } from '../storage.ts';

const MONO_BYTES = (128 * 64) / 8;
const SIDE = 144;
const HEADER_SIZE = 12;

/** Whether the model can draw these bytes. None at all bring back its own picture. */
export function isHomescreen(bytes: Uint8Array, model: Model): boolean {
  if (bytes.length === 0) return true;
  if (model === 'ilvar') return bytes.length === MONO_BYTES;
  const image = Buffer.from(bytes);
  try {
    // Small chunks, or zlib follows references beyond the window into what it has just written.
    const pixels = inflateRawSync(image.subarray(HEADER_SIZE), { windowBits: 10, chunkSize: 64 });
    return (
      image.toString('latin1', 0, 4) === 'QVHC' &&
      image.readUInt16LE(4) === SIDE &&
      image.readUInt16LE(6) === SIDE &&
      image.readUInt32LE(8) === image.length - HEADER_SIZE &&
      pixels.length === SIDE * SIDE * 2
    );
  } catch {
    return false;
  }
}
