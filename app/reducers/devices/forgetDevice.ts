import type { AppDevice } from '../../state/AppDevice.ts';
import { findDeviceIndex } from '../../utils/device/findDeviceIndex.ts';
import { isPassphraseOff } from './passphraseState.ts';

/** Drops a wallet. The last one of a connected device becomes a new standard wallet. */
export const forgetDevice = (devices: AppDevice[], forgotten: AppDevice): AppDevice[] => {
  const index = forgotten.features ? findDeviceIndex(devices, forgotten) : -1;
  const device = devices[index];
  if (!device) return devices;
  const isLast = !devices.some(
    ({ features, id, instance }) => features && id === device.id && instance !== device.instance,
  );
  if (!device.connected || !isLast) return devices.toSpliced(index, 1);

  const { state: _, walletNumber: __, forceRemember: ___, authFailed: ____, ...rest } = device;
  return devices.with(index, {
    ...rest,
    // A number from the time of passphrases would keep the wallet unavailable.
    instance: isPassphraseOff(device) ? undefined : device.instance,
    available: true,
    useEmptyPassphrase: isPassphraseOff(device),
    passphraseOnDevice: false,
    remember: false,
    authConfirm: false,
    metadata: { status: 'disabled' },
  });
};
