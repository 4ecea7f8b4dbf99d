import type { AppDevice } from '../../state/AppDevice.ts';
import { isMajorVersionOne } from '../device/deviceTraits.ts';

type Offered = Pick<AppDevice, 'features' | 'firmwareRelease' | 'mode'>;

const isOlder = (version: number[], other: number[]) => {
  const index = version.findIndex((part, position) => part !== other[position]);
  return index >= 0 && version[index]! < other[index]!;
};

/**
 * The release that a device can be given, if there is one that isn't older than its own firmware. The first model
 * gets to the newest release in one update, with an intermediary firmware if it must.
 */
export const getOfferedRelease = ({ features, firmwareRelease, mode }: Offered) => {
  const release = isMajorVersionOne(features) ? firmwareRelease?.latest : firmwareRelease?.release;
  // A bootloader reports its own version.
  if (!release || !features || mode === 'bootloader') return release;
  const { major_version, minor_version, patch_version } = features;
  return isOlder(release.version, [major_version, minor_version, patch_version]) ? undefined : release;
};
