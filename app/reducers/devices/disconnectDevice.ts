import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { isTakingSeed } from '../../utils/device/deviceTraits.ts';

/** Lets go of an unplugged device. Its remembered wallets stay, with what it told before it ran its bootloader. */
export const disconnectDevice = (devices: AppDevice[], { path }: DeviceReport): AppDevice[] => {
  // The device goes on with the seed when it is back, but doesn't tell so until its PIN is entered.
  const recovery = devices.some((device) => device.path === path && isTakingSeed(device)) && {
    recovery_mode: true,
  };
  return devices.flatMap((device) => {
    if (device.path !== path) return [device];
    if (!device.features || !device.remember) return [];
    const { beforeBootloader, ...wallet } = { ...device, features: { ...device.features, ...recovery } };
    return [{ ...wallet, ...beforeBootloader, connected: false, available: false, path: '' }];
  });
};
