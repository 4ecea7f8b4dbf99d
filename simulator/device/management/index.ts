import type { DeviceMethod } from '../methods.ts';
import { features } from './features.ts';
import { initialize } from './initialize.ts';

const getFeatures: DeviceMethod = async ({ device }) => features(device);

/** The methods that set the device up or belong to no chain, by request type. */
export const managementMethods: Record<string, DeviceMethod> = {
  Initialize: initialize,
  GetFeatures: getFeatures,
};

export const bootloaderMethods: Record<string, DeviceMethod> = {
  Initialize: initialize,
  GetFeatures: getFeatures,
};
