/*
 * Keeps one discovery record per device state and follows each from creation to its end. Starting
 * attaches a deferred called running, updates and interruptions merge news into the record, and
 * stopping, completing or removing it resolves the deferred. Code waiting on running therefore
 * learns of the end whichever way it comes.
 */
import { createDeferred } from '../../state/createDeferred.ts';
import type { DiscoveryRecord, DiscoveryUpdate } from '../../state/wallet/DiscoveryRecord.ts';
import { createReducer } from '../createReducer.ts';

/**
 * Records of other device states are returned as they are; an update for an unknown one changes no
 * record.
 */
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

/**
 * Leaves running in place, so an interrupted discovery still counts as running until it is stopped
 * or completed.
 */
const mergeUpdate = (state: DiscoveryRecord[], { payload }: { payload: DiscoveryUpdate }) =>
  change(state, payload, (record) => merge(record, payload));

const end = (state: DiscoveryRecord[], { payload }: { payload: DiscoveryUpdate }) =>
  change(state, payload, ({ running, ...record }) => {
    // Resolved here because the record loses its reference in the same step, and waiters would
    // otherwise hang. The optional call covers a record that was never started.
    running?.resolve();
    return merge(record, payload);
  });

/**
 * Creating a second record for the same device state is ignored, which keeps the first one's
 * progress and deferred.
 */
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
      // A removed record can't reach stop or complete any more, so its waiters must be released
      // now.
      running?.resolve();
      return false;
    }),
});
