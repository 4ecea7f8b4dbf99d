import type { AppDevice } from '../../state/AppDevice.ts';

/** All wallets of a device, the one without a number first. */
export const getDeviceInstances = (
  device: Pick<AppDevice, 'id' | 'instance' | 'features'>,
  devices: readonly AppDevice[],
  excludeOwn = false,
): AppDevice[] => {
  if (!device.features || !device.id) return [];
  return devices
    .filter(({ features, id }) => features && id === device.id)
    .filter(({ instance }) => !excludeOwn || instance !== device.instance)
    .sort((a, b) => (a.instance ?? 0) - (b.instance ?? 0));
};
