import { bytesToHex } from '@noble/hashes/utils.js';
import { deflateRaw } from 'pako';

/** Four bytes a pixel: red, green, blue and alpha. */
type Pixels = Pick<ImageData, 'data'>;

export const getHomescreenWidth = (majorVersion: number): number => (majorVersion === 2 ? 144 : 128);
export const getHomescreenHeight = (majorVersion: number): number => (majorVersion === 2 ? 144 : 64);

const isOutsideHomescreenCircle = (column: number, row: number) =>
  (column - 72) ** 2 + (row - 72) ** 2 >= 72 ** 2;

/** RGB565, compressed, behind a header. */
export const toColorHomescreen = (width: number, height: number, { data }: Pixels): string => {
  const colors = new DataView(new ArrayBuffer(width * height * 2));
  for (let pixel = 0; pixel < width * height; pixel++) {
    if (isOutsideHomescreenCircle(pixel % width, Math.floor(pixel / width))) continue;
    const [red = 0, green = 0, blue = 0] = data.subarray(pixel * 4, pixel * 4 + 3);
    colors.setUint16(pixel * 2, ((red & 0xf8) << 8) | ((green & 0xfc) << 3) | (blue >> 3));
  }
  // The device looks back 1,024 bytes at most; the platform's compression can't be told so.
  const compressed = deflateRaw(new Uint8Array(colors.buffer), { level: 9, windowBits: 10 });

  const header = new Uint8Array(12);
  const fields = new DataView(header.buffer);
  header.set(new TextEncoder().encode('QVHC'));
  fields.setUint16(4, width, true);
  fields.setUint16(6, height, true);
  fields.setUint32(8, compressed.length, true);
  return bytesToHex(header) + bytesToHex(compressed);
};

/** One bit a pixel, the leftmost in the highest. */
export const toMonoHomescreen = (width: number, height: number, { data }: Pixels): string => {
  const bytes = new Uint8Array((width * height) / 8);
  for (let pixel = 0; pixel < width * height; pixel++) {
    if (data[pixel * 4]) bytes[pixel >> 3]! |= 0x80 >> (pixel % 8);
  }
  return bytesToHex(bytes);
};

export const imageDataToHomescreen = (pixels: Pixels, majorVersion: number): string => {
  const convert = majorVersion === 2 ? toColorHomescreen : toMonoHomescreen;
  return convert(getHomescreenWidth(majorVersion), getHomescreenHeight(majorVersion), pixels);
};

/** The top left corner of a picture at its natural size. */
export const readImageData = (image: HTMLImageElement, width: number, height: number): Pixels => {
  const context = new OffscreenCanvas(width, height).getContext('2d');
  if (!context) throw new Error('2D context is null');
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, width, height);
};

/** A loaded picture as the hexadecimal text that `applySettings` takes. */
export const imageToHomescreen = (
  image: HTMLImageElement,
  majorVersion: number,
  readPixels = readImageData,
): string =>
  imageDataToHomescreen(
    readPixels(image, getHomescreenWidth(majorVersion), getHomescreenHeight(majorVersion)),
    majorVersion,
  );
