import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import {
  type AccountType,
  NETWORKS,
  type NetworkEntry,
  type NetworkSymbol,
  type NetworkType,
} from '../../tables/NETWORKS.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';

/** An account to ask the core for. */
export interface BundleItem {
  path: string;
  coin: NetworkSymbol;
  details: 'txs';
  index: number;
  pageSize: number;
  accountType: AccountType;
  networkType: NetworkType;
}

/** By symbol or account type, why a device can't serve it. */
type Unavailable = Readonly<Record<string, unknown>>;

export const filterEnabledNetworks = (
  enabled: readonly string[],
  unavailable: Unavailable = {},
): NetworkEntry[] =>
  NETWORKS.filter(
    ({ symbol, accountType, isHidden }) =>
      enabled.includes(symbol) &&
      !isHidden &&
      !unavailable[symbol] &&
      !(accountType && unavailable[accountType]),
  );

/** The accounts found of one coin and type, and whether the search for more is over. */
export const getNetworkProgress = (
  { deviceState, failed }: DiscoveryRecord,
  accounts: readonly Account[],
  { symbol, accountType }: NetworkEntry,
): { found: Account[]; isFinished: boolean } => {
  const isOfNetwork = (entry: Pick<Account, 'symbol' | 'accountType'>) =>
    entry.symbol === symbol && entry.accountType === (accountType ?? 'normal');
  const found = accounts.filter((account) => account.deviceState === deviceState && isOfNetwork(account));
  return {
    found,
    isFinished:
      found.length >= WALLET_CONSTANTS.MAX_FOUND_ACCOUNTS ||
      found.some(({ empty, visible }) => empty && !visible) ||
      failed.some(isOfNetwork),
  };
};

/** The next account of every coin and type that hasn't come to its end. */
export const buildDiscoveryBundle = (
  record: DiscoveryRecord,
  accounts: readonly Account[],
  unavailable?: Unavailable,
): BundleItem[] =>
  filterEnabledNetworks(record.networks, unavailable).flatMap((network): BundleItem[] => {
    const { found, isFinished } = getNetworkProgress(record, accounts, network);
    if (isFinished) return [];
    const { bip43Path, symbol: coin, accountType = 'normal', networkType } = network;
    const index = Math.max(-1, ...found.map((account) => account.index)) + 1;
    const path = bip43Path.replace('i', String(index));
    const pageSize = WALLET_CONSTANTS.TXS_PER_PAGE;
    return [{ path, coin, details: 'txs', index, pageSize, accountType, networkType }];
  });
