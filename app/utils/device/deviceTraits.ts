import type { Features } from '@orvel/connect';
import type { AppDevice } from '../../state/AppDevice.ts';

export const isDeviceRemembered = (device?: Pick<AppDevice, 'remember'>): boolean => !!device?.remember;

type WithFeatures = Pick<AppDevice, 'features'>;

/** "1" for Model Ilvar, "S" for Model Sorn. */
export const getDeviceModel = ({ features }: WithFeatures): '1' | 'S' =>
  features && features.major_version > 1 ? 'S' : '1';

export const isMajorVersionOne = (features?: Features): boolean => features?.major_version === 1;

/** As the kit's pictures count them. */
export const getModelNumber = (device?: WithFeatures): 1 | 2 => (isMajorVersionOne(device?.features) ? 1 : 2);

export const getFirmwareVersion = ({ features }: WithFeatures): string =>
  features ? [features.major_version, features.minor_version, features.patch_version].join('.') : '';

/** Its firmware knows no other coins. */
export const isBitcoinOnly = ({ features }: WithFeatures): boolean =>
  !!features?.capabilities.length && !features.capabilities.includes('Capability_Bitcoin_like');

/** Old firmware doesn't know the field, and is never locked. */
export const isUnlocked = ({ unlocked }: Pick<Features, 'unlocked'>): boolean =>
  typeof unlocked === 'boolean' ? unlocked : true;

/** A locked device keeps some features to itself, but may have told them before. */
export const isFeatureKnown = (features: Features, name: 'needs_backup' | 'passphrase_protection'): boolean =>
  isUnlocked(features) || typeof features[name] === 'boolean';

/**
 * Whether the device asks for words now. Should it lose its power, it goes on when it is back, but tells so only after
 * its PIN.
 */
export const isTakingSeed = ({ buttonRequests }: Pick<AppDevice, 'buttonRequests'>): boolean =>
  /^ButtonRequest_Mnemonic/.test(buttonRequests.at(-1)?.code ?? '');

/** A device that is taking a seed goes on with that first. */
export const canOpenWallets = (device?: AppDevice): boolean =>
  !!device?.connected &&
  !!device.features &&
  device.mode === 'normal' &&
  device.firmware !== 'required' &&
  !device.features.recovery_mode;

/** Plugged in, with the right wallet open. */
export const isWalletUsable = (device?: AppDevice): boolean =>
  !!device?.connected && !device.authConfirm && !device.authFailed;
