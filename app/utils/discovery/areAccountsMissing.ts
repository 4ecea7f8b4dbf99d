import type { AppState } from '../../state/AppState.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { findAccountDevice } from '../account/findAccounts.ts';
import { buildDiscoveryBundle } from './buildDiscoveryBundle.ts';

/** Whether a wallet's search isn't over, and can't go on without its device. */
export const areAccountsMissing = ({ devices, wallet }: AppState, record?: DiscoveryRecord): boolean => {
  const device = record && !record.running && findAccountDevice(record, devices);
  if (!device || device.connected) return false;
  return buildDiscoveryBundle(record, wallet.accounts, device.unavailableCapabilities).length > 0;
};
