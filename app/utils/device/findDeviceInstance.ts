import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';

/** The stored record of a device of which only a copy is at hand, perhaps an old one. */
export const findDeviceInstance = (
  device: DeviceReport & Pick<AppDevice, 'instance'>,
  devices: readonly AppDevice[],
): AppDevice | undefined => {
  const { features, id, instance, path } = device;
  if (!features) return devices.find((known) => known.path === path);
  const isOnPath = (known: AppDevice) => !!path && known.path === path;
  return (
    devices.find(
      (known) =>
        known.instance === instance && (isOnPath(known) || (!!known.features && !!id && known.id === id)),
    ) ?? devices.find((known) => isOnPath(known) && (!known.features || known.mode === 'bootloader'))
  );
};
