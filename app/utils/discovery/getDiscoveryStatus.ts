/*
 * Derives from a device and its discovery record the one status to show while accounts are
 * missing. The checks run from the device through authorization to the search, and the first that
 * matches decides, so their order is part of the result. Percentage and running state are read
 * from the record alone.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';

export type DiscoveryStatusInfo =
  | { status: 'loading'; type: 'waiting-for-device' | 'auth' | 'auth-confirm' | 'discovery' }
  | {
      status: 'exception';
      type:
        | 'auth-failed'
        | 'auth-confirm-failed'
        | 'accounts-missing'
        | 'discovery-empty'
        | 'device-unavailable'
        | 'discovery-failed';
    };

/**
 * Depends on the numeric order of DiscoveryStatus: values below STOPPING count as running.
 */
export const isDiscoveryRunning = (record?: DiscoveryRecord): boolean =>
  !!record && record.status < DiscoveryStatus.STOPPING;

/** In whole percent. */
export const getDiscoveryPercent = (record?: DiscoveryRecord): number =>
  record?.loaded && record.total ? Math.round((record.loaded * 100) / record.total) : 0;

/**
 * Why a wallet's accounts aren't all there; nothing once they are.
 *
 * @param isWaiting the search goes on when the device is back
 */
export const getDiscoveryStatus = (
  device?: AppDevice,
  record?: DiscoveryRecord,
  isWaiting = false,
): DiscoveryStatusInfo | undefined => {
  if (!device) return { status: 'loading', type: 'waiting-for-device' };
  if (device.authFailed) return { status: 'exception', type: 'auth-failed' };
  if (device.authConfirm) return { status: 'exception', type: 'auth-confirm-failed' };
  if (!device.state) return { status: 'loading', type: 'auth' };
  // Without a record there is nothing to judge, which reads the same as a complete search.
  if (!record) return undefined;
  if (isWaiting) return { status: 'exception', type: 'accounts-missing' };

  const { status, authConfirm, networks, errorCode, error, failed } = record;
  // Comes before the failures, so errors of single accounts stay unreported while the search runs.
  if (isDiscoveryRunning(record))
    return { status: 'loading', type: authConfirm ? 'auth-confirm' : 'discovery' };
  if (status === DiscoveryStatus.COMPLETED && authConfirm) return { status: 'loading', type: 'auth-confirm' };
  if (!networks.length) return { status: 'exception', type: 'discovery-empty' };
  // Checked before the general failure, which would also match if the record holds an error.
  if (errorCode === 'Device_InvalidState' && !device.available) {
    return { status: 'exception', type: 'device-unavailable' };
  }
  return error || failed.length ? { status: 'exception', type: 'discovery-failed' } : undefined;
};
