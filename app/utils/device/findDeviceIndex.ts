import type { AppDevice } from '../../state/AppDevice.ts';

/** Position of a wallet's record, or -1. Devices in their bootloader have no id: there the path decides. */
export const findDeviceIndex = (
  devices: readonly AppDevice[],
  { id, instance, path }: Pick<AppDevice, 'id' | 'instance' | 'path'>,
): number =>
  devices.findIndex(
    (device) =>
      device.features &&
      device.instance === instance &&
      (id ? device.id === id : !device.id && device.path === path),
  );
