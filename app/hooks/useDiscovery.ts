/*
 * Combines the selected device, its discovery record and a waiting flag into one memoised record.
 * The running flag is worked out with the record, while status and percentage are computed when a
 * component calls for them.
 */
import { useMemo } from 'react';
import { areAccountsMissing } from '../utils/discovery/areAccountsMissing.ts';
import { getDiscoveryForDevice } from '../utils/discovery/getDiscovery.ts';
import {
  getDiscoveryPercent,
  getDiscoveryStatus,
  isDiscoveryRunning,
} from '../utils/discovery/getDiscoveryStatus.ts';
import { useSelector } from './useSelector.ts';

/** How far the search for the selected wallet's accounts is. */
export const useDiscovery = () => {
  const device = useSelector(({ orvel }) => orvel.device, Object.is);
  const discovery = useSelector(getDiscoveryForDevice, Object.is);
  // Reduced to a boolean inside the selector, so account updates cause a render only when the
  // answer flips.
  const isWaiting = useSelector(
    (state) => !state.orvel.device?.connected && areAccountsMissing(state, getDiscoveryForDevice(state)),
  );
  return useMemo(
    () => ({
      device,
      discovery,
      isDiscoveryRunning: isDiscoveryRunning(discovery),
      getDiscoveryStatus: () => getDiscoveryStatus(device, discovery, isWaiting),
      calculateProgress: () => getDiscoveryPercent(discovery),
    }),
    [device, discovery, isWaiting],
  );
};
