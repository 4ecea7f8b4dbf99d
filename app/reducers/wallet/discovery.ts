import type { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { AccountType, NetworkSymbol } from '../../tables/NETWORKS.ts';
import { createDeferred, type Deferred } from '../../utils/createDeferred.ts';
import { createReducer } from '../createReducer.ts';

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

const change = (
  state: DiscoveryRecord[],
  { deviceState }: DiscoveryUpdate,
  update: (record: DiscoveryRecord) => DiscoveryRecord,
) => state.map((record) => (record.deviceState === deviceState ? update(record) : record));

/** An error lasts until the next news. */
const merge = (
  { error: _, errorCode: __, ...record }: DiscoveryRecord,
  update: DiscoveryUpdate,
): DiscoveryRecord => ({ ...record, ...update });

const mergeUpdate = (state: DiscoveryRecord[], { payload }: { payload: DiscoveryUpdate }) =>
  change(state, payload, (record) => merge(record, payload));

const end = (state: DiscoveryRecord[], { payload }: { payload: DiscoveryUpdate }) =>
  change(state, payload, ({ running, ...record }) => {
    running?.resolve();
    return merge(record, payload);
  });

export const discovery = createReducer<DiscoveryRecord[]>([], {
  '@storage/loaded': (_, { payload }) => payload.wallet.discovery,
  '@discovery/create': (state, { payload }) =>
    state.some(({ deviceState }) => deviceState === payload.deviceState) ? state : [...state, payload],
  '@discovery/start': (state, { payload }) =>
    change(state, payload, (record) => ({
      ...merge(record, payload),
      // Whoever waits already goes on waiting for the same end.
      running: record.running ?? createDeferred<void>(),
    })),
  '@discovery/update': mergeUpdate,
  '@discovery/interrupt': mergeUpdate,
  '@discovery/stop': end,
  '@discovery/complete': end,
  '@discovery/remove': (state, { payload }) =>
    state.filter(({ deviceState, running }) => {
      if (deviceState !== payload.deviceState) return true;
      running?.resolve();
      return false;
    }),
});
