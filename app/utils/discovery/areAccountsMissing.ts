import type { AppState } from '../../state/AppState.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { findAccountDevice } from '../device/findAccountDevice.ts';
import { buildDiscoveryBundle, filterEnabledNetworks } from './buildDiscoveryBundle.ts';

/** Whether a wallet's search isn't over, and isn't under way. It goes on once the wallet is selected and plugged in. */
export const areAccountsMissing = ({ devices, wallet }: AppState, record?: DiscoveryRecord): boolean => {
  const device = record && !record.running && findAccountDevice(record, devices);
  if (!device) return false;
  const unavailable = device.unavailableCapabilities;
  const left = buildDiscoveryBundle(record, wallet.accounts, unavailable).length;
  // A wallet that an earlier release has stored may not tell what its device lacks: its search never had those types.
  const unknown = filterEnabledNetworks(record.networks, unavailable).length - record.networks.length;
  return left > Math.max(0, unknown);
};
