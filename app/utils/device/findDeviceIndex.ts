import type { AppDevice } from '../../reducers/devices.ts';

/** Position of a wallet's record, or -1. */
export const findDeviceIndex = (
  devices: readonly AppDevice[],
  { id, instance }: Pick<AppDevice, 'id' | 'instance'>,
): number =>
  devices.findIndex((device) => device.features && device.id === id && device.instance === instance);
