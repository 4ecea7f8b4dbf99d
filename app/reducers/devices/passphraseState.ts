import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { isUnlocked } from '../../utils/device/deviceTraits.ts';

/** A locked device doesn't tell whether it takes passphrases. */
export const isPassphraseOff = ({ features }: DeviceReport): boolean =>
  !!features && isUnlocked(features) && !features.passphrase_protection;

/** Without passphrases a device opens its standard wallet only, under whatever number it was opened before. */
export const isOutOfReach = ({ instance, useEmptyPassphrase }: AppDevice, device: DeviceReport): boolean =>
  !!instance && !useEmptyPassphrase && isPassphraseOff(device);
