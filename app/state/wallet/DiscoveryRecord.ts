import type { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { AccountType, NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { Deferred } from '../createDeferred.ts';

export interface FailedAccount {
  index: number;
  symbol: NetworkSymbol;
  accountType: AccountType;
  error: string;
  /** The device's firmware has rejected it. */
  fwException?: string;
}

/** How far the search for the accounts of one wallet is. */
export interface DiscoveryRecord {
  deviceState: string;
  /** The passphrase waits to be confirmed. */
  authConfirm: boolean;
  index: number;
  status: DiscoveryStatus;
  /** Accounts that are expected. */
  total: number;
  loaded: number;
  /** Accounts of the current pass without an answer. */
  bundleSize: number;
  failed: FailedAccount[];
  /** One entry for each row of the table of networks that is enabled. */
  networks: NetworkSymbol[];
  error?: string;
  errorCode?: string;
  /** Settles when discovery stops or completes, or when its wallet is forgotten. */
  running?: Deferred<void>;
}

export type DiscoveryUpdate = Pick<DiscoveryRecord, 'deviceState'> & Partial<DiscoveryRecord>;
