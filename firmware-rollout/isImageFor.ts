import type { Features } from './parseFeatures.ts';
import { isNewer } from './versions.ts';

/** An image, and the features of the bootloader that is to get it. */
export interface DeviceImage {
  fw: Uint8Array;
  features: Features;
}

export const LEGACY_HEADER_SIZE = 256;
/** Less is a file that was cut off, not a firmware. */
const MIN_SIZE = 1024;
const MAX_SIZE = 4 * 1024 * 1024;

export const beginsWith = (bytes: Uint8Array, text: string) =>
  [...text].every((char, index) => bytes[index] === char.charCodeAt(0));

export const hasLegacyBootloader = ({ major_version, minor_version, patch_version }: Features) =>
  isNewer([1, 8, 0], [major_version, minor_version, patch_version]);

/** Whether the bootloader takes an image that has been through `modifyFirmware`. */
export const isImageFor = ({ fw, features }: DeviceImage): boolean => {
  if (fw.length < MIN_SIZE || fw.length > MAX_SIZE) return false;
  if (features.major_version === 2) return beginsWith(fw, 'QVXV');
  return beginsWith(fw, 'QVXF') || (beginsWith(fw, 'QVXR') && hasLegacyBootloader(features));
};
