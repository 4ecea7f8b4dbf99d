import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { mergeDevice } from './mergeDevice.ts';
import { isOutOfReach } from './passphraseState.ts';

/** Brings all wallets of a device up to what it reports. */
export const changeDevice = (devices: AppDevice[], device: DeviceReport): AppDevice[] => {
  if (!device.features) return devices;
  const isAffected = ({ features, connected, remember, id, path, mode }: AppDevice) => {
    const isSameId = !!id && id === device.id;
    if (!features) return false;
    if (connected) return isSameId || (!!path && path === device.path);
    return isSameId && remember && mode === 'bootloader';
  };
  const affected = devices.filter(isAffected);
  if (!affected.length) return devices;
  return [
    ...devices.filter((known) => !isAffected(known)),
    ...affected.map((wallet) => ({
      ...mergeDevice(wallet, device),
      connected: true,
      // A wallet that nobody has opened yet becomes the standard wallet.
      available: !(wallet.state && isOutOfReach(wallet, device)),
    })),
  ];
};
