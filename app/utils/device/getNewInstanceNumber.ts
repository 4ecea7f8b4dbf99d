import type { AppDevice } from '../../state/AppDevice.ts';

/** The number of the next wallet that is opened on a device; none for its first. */
export const getNewInstanceNumber = (
  devices: readonly AppDevice[],
  device: Pick<AppDevice, 'id' | 'features'>,
): number | undefined => {
  if (!device.features) return undefined;
  const instances = devices
    .filter(({ features, id }) => features && id === device.id)
    .map(({ instance }) => instance ?? 0);
  const highest = Math.max(0, ...instances);
  const next = highest ? highest + 1 : instances.length;
  return next || undefined;
};
