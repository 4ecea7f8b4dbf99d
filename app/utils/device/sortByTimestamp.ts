import type { AppDevice } from '../../state/AppDevice.ts';
import { compareTimestamps } from './sortDevices.ts';

/** Sorts in place, the devices that were used last first. */
export const sortByTimestamp = (devices: AppDevice[]): AppDevice[] => devices.sort(compareTimestamps);
