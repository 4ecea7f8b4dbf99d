/*
 * Reduces the wallets' records to one for each device id and sorts them.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import { getDeviceInstances } from './getDeviceInstances.ts';
import { sortDevices } from './sortDevices.ts';

/** One record for each physical device, the most important device first. */
export const getFirstDeviceInstances = (devices: readonly AppDevice[]): AppDevice[] => {
  const seen = new Set<string>();
  const first: AppDevice[] = [];
  for (const device of devices) {
    // Without features or an id nothing can be grouped, so each such record stays.
    if (!device.features || !device.id) first.push(device);
    else if (!seen.has(device.id)) {
      seen.add(device.id);
      // The list contains at least this device, so its first entry exists.
      first.push(getDeviceInstances(device, devices)[0]!);
    }
  }
  return first.sort(sortDevices);
};
