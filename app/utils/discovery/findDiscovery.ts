/*
 * Looks up a discovery record by wallet state, either a given one or that of the selected device,
 * and gives undefined when none matches.
 */
import type { AppState } from '../../state/AppState.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';

export const findDiscovery = ({ wallet }: AppState, deviceState?: string): DiscoveryRecord | undefined =>
  wallet.discovery.find((record) => record.deviceState === deviceState);

/** The record of the selected wallet. */
export const selectDiscovery = (state: AppState): DiscoveryRecord | undefined =>
  findDiscovery(state, state.orvel.device?.state);
