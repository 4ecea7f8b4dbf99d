import { isUnlocked } from '../../utils/device/isUnlocked.ts';
import type { DeviceReport } from '../devices.ts';

/** A locked device doesn't tell whether it takes passphrases. */
export const isPassphraseOff = ({ features }: DeviceReport): boolean =>
  !!features && isUnlocked(features) && !features.passphrase_protection;
