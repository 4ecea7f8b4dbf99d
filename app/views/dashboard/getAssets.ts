/*
 * Groups a wallet's accounts by coin and adds up each coin's balance, including accounts that
 * discovery failed to load, so that their coin still appears and is marked as failed.
 */
import { BigNumber } from 'bignumber.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import type { NetworkEntry } from '../../tables/NETWORKS.ts';
import { getFailedAccounts } from '../../utils/account/getFailedAccounts.ts';
import { sortAccounts } from '../../utils/account/sortAccounts.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';

export interface DashboardAsset {
  network: NetworkEntry;
  /** One of its accounts couldn't be loaded, so the balance would be too low. */
  assetFailed: boolean;
  /**
   * A plain decimal string without an exponent.
   */
  assetBalance: string;
}

/** What a wallet holds of each coin. */
export const getAssets = (accounts: readonly Account[], discovery?: DiscoveryRecord): DashboardAsset[] => {
  const all = sortAccounts([...accounts, ...(discovery ? getFailedAccounts(discovery) : [])]);
  // A Set keeps the order of first appearance, so coins follow the sorted accounts. `flatMap` lets
  // an unknown network drop out by returning an empty list.
  return [...new Set(all.map(({ symbol }) => symbol))].flatMap((symbol) => {
    const network = getNetwork(symbol);
    if (!network) {
      console.error('unknown network');
      return [];
    }
    const own = all.filter((account) => account.symbol === symbol);
    // Decimal arithmetic avoids float errors: 0.1 and 0.2 give "0.3". `own` has at least one
    // account, as the symbol came from `all`.
    const assetBalance = BigNumber.sum(...own.map(({ formattedBalance }) => formattedBalance)).toFixed();
    return { network, assetFailed: own.some(({ failed }) => failed), assetBalance };
  });
};
