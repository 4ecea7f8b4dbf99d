/*
 * Checks by image start, size and bootloader version which images a bootloader takes. 1.7.3 and
 * 1.8.0 lie on either side of the change in the first model's header.
 */
import { expect, test } from 'vitest';
import { isImageFor } from './isImageFor.ts';
import type { Features } from './parseFeatures.ts';

test.each([
  ['QVXF', 4096, '1.8.0', true],
  ['QVXF', 4, '1.8.0', false],
  ['QVXF', 5_000_000, '1.8.0', false],
  ['QVXF', 4096, '2.0.0', false],
  ['QVXR', 4096, '1.7.3', true],
  ['QVXR', 4096, '1.8.0', false],
  ['QVXV', 4096, '2.0.0', true],
  ['QVXV', 4096, '1.8.0', false],
  ['<!do', 4096, '1.7.3', false],
])('"%s" of %i bytes for the bootloader %s: %s', (magic, size, version, expected) => {
  const [major_version, minor_version, patch_version] = version.split('.').map(Number);
  const features = { major_version, minor_version, patch_version } as Features;
  // The padding is spaces, one byte each, so `size` is the length in bytes.
  expect(isImageFor({ fw: new TextEncoder().encode(magic.padEnd(size)), features })).toBe(expected);
});
