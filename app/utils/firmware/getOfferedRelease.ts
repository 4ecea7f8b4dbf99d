import type { AppDevice } from '../../state/AppDevice.ts';
import { isMajorVersionOne } from '../device/deviceTraits.ts';

/** The first model gets to the newest release in one update, with an intermediary firmware if it must. */
export const getOfferedRelease = ({
  features,
  firmwareRelease,
}: Pick<AppDevice, 'features' | 'firmwareRelease'>) =>
  isMajorVersionOne(features) ? firmwareRelease?.latest : firmwareRelease?.release;
