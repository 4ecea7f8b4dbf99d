import { beginsWith, type DeviceImage, hasLegacyBootloader, LEGACY_HEADER_SIZE } from './isImageFor.ts';

/**
 * The image as this device's bootloader takes it: a first-model image may carry a header for old bootloaders
 * in front, which those from 1.8.0 on refuse.
 */
export const modifyFirmware = ({ fw, features }: DeviceImage): Uint8Array => {
  const inner = fw.subarray(LEGACY_HEADER_SIZE);
  const isWrapped = beginsWith(fw, 'QVXR') && beginsWith(inner, 'QVXF');
  return isWrapped && features.major_version !== 2 && !hasLegacyBootloader(features) ? inner.slice() : fw;
};
