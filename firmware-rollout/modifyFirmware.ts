import type { Features } from './parseFeatures.ts';
import { isNewerOrEqual } from './versions.ts';

const LEGACY_HEADER_SIZE = 256;

const hasText = (bytes: Uint8Array, offset: number, text: string) =>
  [...text].every((char, index) => bytes[offset + index] === char.charCodeAt(0));

/**
 * The image as this device's bootloader takes it: a first-model image may carry a header for old bootloaders
 * in front, which those from 1.8.0 on refuse.
 */
export const modifyFirmware = ({ fw, features }: { fw: Uint8Array; features: Features }): Uint8Array => {
  const { major_version, minor_version, patch_version } = features;
  const isWrapped = hasText(fw, 0, 'QVXR') && hasText(fw, LEGACY_HEADER_SIZE, 'QVXF');
  return major_version !== 2 &&
    isWrapped &&
    isNewerOrEqual([major_version, minor_version, patch_version], [1, 8, 0])
    ? fw.slice(LEGACY_HEADER_SIZE)
    : fw;
};
