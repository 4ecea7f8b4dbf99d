import { useState } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';

/** The device runs its firmware, or has none: it tells all that an update needs to know. */
export const isReadyForUpdate = (device?: AppDevice): boolean =>
  !!device?.connected && !!device.features && (device.mode !== 'bootloader' || device.firmware === 'none');

/** The device as it was before the update, for the time in which it is away or in its bootloader. */
export const useCachedDevice = (device?: AppDevice): AppDevice | undefined => {
  const hasBegun = useSelector(
    ({ firmware }) => firmware.status !== 'initial' && firmware.status !== 'check-seed',
  );
  const [cached, setCached] = useState(device);
  if (!hasBegun && device !== cached && isReadyForUpdate(device)) setCached(device);
  return cached;
};
