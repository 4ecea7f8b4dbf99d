/*
 * Tells an image's kind by its leading bytes and compares it with the device's model and firmware
 * version. The answer is the message for the first obstacle met, or undefined when the image fits.
 */
import type { MessageId } from '@orvel/content';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getDeviceModel, isMajorVersionOne } from '../device/deviceTraits.ts';

type FirmwareImageKind = 'LEGACY' | 'LEGACY_EMBEDDED_V2' | 'V2' | 'VENDOR';

const FIRMWARE_IMAGE_MODEL: Record<FirmwareImageKind, '1' | 'S'> = {
  LEGACY: '1',
  LEGACY_EMBEDDED_V2: '1',
  V2: '1',
  VENDOR: 'S',
};

const getKind = (bytes: ArrayBuffer): FirmwareImageKind | undefined => {
  // A slice past the end is shorter or empty, so a short file matches no case instead of throwing.
  const magicAt = (offset: number) => String.fromCharCode(...new Uint8Array(bytes.slice(offset, offset + 4)));
  switch (magicAt(0)) {
    case 'QVXR':
      return magicAt(256) === 'QVXF' ? 'LEGACY_EMBEDDED_V2' : 'LEGACY';
    case 'QVXF':
      return 'V2';
    case 'QVXV':
      return 'VENDOR';
    default:
      return undefined;
  }
};

/** Why a file can't be installed on a device; nothing when it can. */
export const validateFirmwareHeader = (
  bytes: ArrayBuffer,
  device?: Pick<AppDevice, 'features'>,
): MessageId | undefined => {
  if (!device?.features) return 'TR_UNKNOWN_DEVICE';
  const kind = getKind(bytes);
  if (!kind) return 'TR_FIRMWARE_VALIDATION_UNRECOGNIZED_FORMAT';
  if (FIRMWARE_IMAGE_MODEL[kind] !== getDeviceModel(device))
    return 'TR_FIRMWARE_VALIDATION_UNMATCHING_DEVICE';
  // From 1.8 on, a LEGACY image needs the V2 mark at offset 256 to be accepted; before 1.8 both
  // LEGACY kinds pass.
  const readsV2 = isMajorVersionOne(device.features) && device.features.minor_version >= 8;
  if (readsV2 && kind === 'LEGACY') return 'TR_FIRMWARE_VALIDATION_TOO_OLD';
  // Model S can't get here with a V2 image, as the model check has refused it.
  return !readsV2 && kind === 'V2' ? 'TR_FIRMWARE_VALIDATION_ILVAR_V2' : undefined;
};
