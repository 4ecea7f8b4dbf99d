/*
 * Estimates how far a wallet's account search has come, as accounts found so far against an
 * expected total. The total begins at the maximum for each entry of the record, and the loop
 * corrects it per network.
 */
import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { filterEnabledNetworks, getNetworkProgress } from './buildDiscoveryBundle.ts';

const { MAX_ACCOUNTS } = WALLET_CONSTANTS;

/** Every coin and type is expected to have the most accounts, until its search is over or goes beyond. */
export const calculateDiscoveryProgress = (
  record: DiscoveryRecord,
  accounts: readonly Account[],
): Pick<DiscoveryRecord, 'deviceState' | 'loaded' | 'total'> => {
  let loaded = 0;
  let total = MAX_ACCOUNTS * record.networks.length;
  for (const network of filterEnabledNetworks(record.networks)) {
    const { found, isFinished } = getNetworkProgress(record, accounts, network);
    loaded += found.length;
    // With a maximum of 10, 4 found and unfinished leave 10, 11 unfinished make 12, and 5 finished
    // make 5.
    total += (isFinished ? found.length : Math.max(MAX_ACCOUNTS, found.length + 1)) - MAX_ACCOUNTS;
  }
  return { deviceState: record.deviceState, loaded, total: Math.max(loaded, total) };
};
