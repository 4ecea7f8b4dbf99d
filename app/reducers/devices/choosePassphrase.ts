import type { AppDevice } from '../../state/AppDevice.ts';
import { getNextTimestamp } from '../../utils/device/sortDevices.ts';

/** Marks a wallet as the standard one or as a hidden one, which gets the next free number. */
export const choosePassphrase = (
  devices: AppDevice[],
  device: AppDevice,
  hidden: boolean,
  alwaysOnDevice: boolean,
): AppDevice => {
  const { walletNumber, ...rest } = device;
  const ts = getNextTimestamp(devices);
  const chosen = { ...rest, useEmptyPassphrase: !hidden, passphraseOnDevice: alwaysOnDevice, ts };
  if (!hidden) return chosen;
  const taken = devices
    .filter(({ id, useEmptyPassphrase }) => id === device.id && !useEmptyPassphrase)
    .map((wallet) => wallet.walletNumber ?? 0);
  return { ...chosen, walletNumber: walletNumber ?? Math.max(0, ...taken) + 1 };
};
