import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';

/** The stored record of a device of which only a copy is at hand, perhaps an old one. */
export const findDeviceInstance = (
  device: DeviceReport & Pick<AppDevice, 'instance'>,
  devices: readonly AppDevice[],
): AppDevice | undefined => {
  const { features, id, instance, path } = device;
  if (!features) return devices.find((known) => known.path === path);
  return devices.find((known) => {
    const isOnPath = !!path && known.path === path;
    if (isOnPath && (!known.features || known.mode === 'bootloader')) return true;
    return known.instance === instance && (isOnPath || (!!known.features && !!id && known.id === id));
  });
};
