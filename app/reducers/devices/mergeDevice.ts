import type { Features } from '@orvel/connect';
import type { AppDevice, DeviceReport, DeviceSelfReport } from '../../state/AppDevice.ts';
import { isUnlocked } from '../../utils/device/deviceTraits.ts';

/** What a locked device tells, too. Only old firmware still says then whether it is taking a seed. */
const pickOpenFeatures = ({
  major_version,
  minor_version,
  patch_version,
  revision,
  recovery_mode,
}: Features) => ({
  major_version,
  minor_version,
  patch_version,
  revision,
  ...(typeof recovery_mode === 'boolean' && { recovery_mode }),
});

const pickSelfReport = ({
  label,
  mode,
  features,
  firmware,
  firmwareRelease,
  unavailableCapabilities,
}: AppDevice): DeviceSelfReport => ({
  label,
  mode,
  features,
  firmware,
  firmwareRelease,
  unavailableCapabilities,
});

const keepSelfReport = (stored: AppDevice, upcoming: DeviceReport) => {
  if (upcoming.mode !== 'bootloader') return undefined;
  return stored.mode === 'bootloader' ? stored.beforeBootloader : pickSelfReport(stored);
};

/** A wallet's record with what its device reports now. The wallet stays the one that it was. */
export const mergeDevice = (stored: AppDevice, upcoming: DeviceReport): AppDevice => {
  // A locked device hides much of what it had told before.
  const features =
    upcoming.features && isUnlocked(upcoming.features)
      ? upcoming.features
      : stored.features && { ...stored.features, ...pickOpenFeatures(upcoming.features ?? stored.features) };
  return {
    ...stored,
    ...upcoming,
    id: upcoming.id ?? stored.id,
    state: stored.state,
    instance: stored.instance,
    beforeBootloader: keepSelfReport(stored, upcoming),
    features: features && { ...features, unlocked: upcoming.features?.unlocked ?? null },
  };
};
