/*
 * Finds the discovery record whose wallet state equals the given one, or that of the selected
 * device; without a match the result is undefined.
 */
import type { AppState } from '../../state/AppState.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';

export const getDiscovery = ({ wallet }: AppState, deviceState?: string): DiscoveryRecord | undefined =>
  wallet.discovery.find((record) => record.deviceState === deviceState);

/** The record of the selected wallet. */
export const getDiscoveryForDevice = (state: AppState): DiscoveryRecord | undefined =>
  getDiscovery(state, state.orvel.device?.state);
