import type { Features } from '@orvel/connect';
import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { isUnlocked } from '../../utils/device/deviceTraits.ts';

const pickFirmware = ({ major_version, minor_version, patch_version, revision }: Features) => ({
  major_version,
  minor_version,
  patch_version,
  revision,
});

/** A wallet's record with what its device reports now. The wallet stays the one that it was. */
export const mergeDevice = (stored: AppDevice, upcoming: DeviceReport): AppDevice => {
  // A locked device hides what it had told before, but not its firmware.
  const features =
    upcoming.features && isUnlocked(upcoming.features)
      ? upcoming.features
      : stored.features && { ...stored.features, ...pickFirmware(upcoming.features ?? stored.features) };
  return {
    ...stored,
    ...upcoming,
    id: upcoming.id ?? stored.id,
    state: stored.state,
    instance: stored.instance,
    features: features && { ...features, unlocked: upcoming.features?.unlocked ?? null },
  };
};
