/*
 * Sends generated pictures through the conversion and the settings call to a test device, then
 * reads back what it stored. The bytes are decoded here independently and compared pixel by pixel,
 * once for each model's format.
 */
import { inflateRawSync } from 'node:zlib';
import { expect, onTestFinished, test } from 'vitest';
import { applySettings } from '../../actions/device/applySettings.ts';
import { startWallet } from '../../testing/startWallet.ts';
import { imageDataToHomescreen } from './homescreen.ts';

/** Noise that repeats every seven rows, further back than the device can look. */
const colorAt = (column: number, row: number) => [
  (column * 37 + (row % 7) * 101) % 256,
  (column * column + (row % 7)) % 256,
  (column * 11) % 256,
];

const keptByDevice = async (
  model: 'ilvar' | 'sorn',
  width: number,
  height: number,
  color: typeof colorAt,
) => {
  const wallet = await startWallet({ device: { model } });
  onTestFinished(wallet.stop);
  // Four bytes for each pixel, row by row, as in a canvas's image data; the last is full opacity.
  const pixels = Array.from({ length: width * height }, (_, index) => [
    ...color(index % width, Math.floor(index / width)),
    255,
  ]);
  const homescreen = imageDataToHomescreen(
    { data: new Uint8ClampedArray(pixels.flat()) },
    model === 'sorn' ? 2 : 1,
  );
  await wallet.dispatch(applySettings({ homescreen }));
  return Buffer.from((await wallet.host.device.homescreen())!, 'hex');
};

test('a Sorn keeps the disc of a picture, and can inflate it with its small window', async () => {
  const kept = await keptByDevice('sorn', 144, 144, colorAt);
  // The bytes 0x90 0x00 are 144 in little-endian order, once for each side.
  expect(kept.toString('latin1', 0, 8)).toBe('QVHC\x90\0\x90\0');
  // The length of the compressed data follows, without the 12 bytes of the header.
  expect(kept.readUInt32LE(8)).toBe(kept.length - 12);

  // In small chunks, or the output itself would serve as a window.
  const colors = inflateRawSync(kept.subarray(12), { windowBits: 10, chunkSize: 64 });
  const shown = Array.from({ length: 144 * 144 }, (_, index) => colors.readUInt16BE(index * 2));
  const wanted = shown.map((_, index) => {
    const [column, row] = [index % 144, Math.floor(index / 144)];
    const [red = 0, green = 0, blue = 0] = colorAt(column, row);
    // Five bits of red, six of green and five of blue; outside the disc, zero. Column 72 in row 7
    // has the color 104, 64, 24, which gives 13 * 2048 + 16 * 32 + 3 = 27139.
    return Math.hypot(column - 72, row - 72) < 72 ? (red >> 3) * 2048 + (green >> 2) * 32 + (blue >> 3) : 0;
  });
  expect(shown).toEqual(wanted);
});

test('an Ilvar keeps one bit for each pixel', async () => {
  const isLit = (column: number, row: number) => (column + row * 3) % 5 === 0;
  // Lit and unlit pixels differ only in red, by 1 against 0, so the other channels must not count.
  const kept = await keptByDevice('ilvar', 128, 64, (column, row) => [isLit(column, row) ? 1 : 0, 255, 255]);
  // Padding restores the leading zeros; the leftmost pixel is the highest bit.
  const bits = [...kept].map((byte) => byte.toString(2).padStart(8, '0')).join('');
  expect(bits).toBe(
    Array.from({ length: 128 * 64 }, (_, index) => Number(isLit(index % 128, index >> 7))).join(''),
  );
});
