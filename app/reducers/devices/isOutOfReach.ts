import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { isPassphraseOff } from './isPassphraseOff.ts';

/** Without passphrases a device opens its standard wallet only, under whatever number it was opened before. */
export const isOutOfReach = ({ instance, useEmptyPassphrase }: AppDevice, device: DeviceReport): boolean =>
  !!instance && !useEmptyPassphrase && isPassphraseOff(device);
