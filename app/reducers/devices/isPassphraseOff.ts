import type { DeviceReport } from '../../state/AppDevice.ts';
import { isUnlocked } from '../../utils/device/isUnlocked.ts';

/** A locked device doesn't tell whether it takes passphrases. */
export const isPassphraseOff = ({ features }: DeviceReport): boolean =>
  !!features && isUnlocked(features) && !features.passphrase_protection;
