/*
 * Checks the discovery helpers on made-up records, accounts and devices: the progress count, the
 * status chosen for a device and its record, and whether accounts of an absent wallet still have
 * to be searched. The builders below give a completed search without failures, and each case
 * overrides just the fields it is about.
 */
import { expect, test } from 'vitest';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { createState } from '../../testing/createState.ts';
import { createAccount, createDevice } from '../../testing/records.ts';
import { areAccountsMissing } from './areAccountsMissing.ts';
import { calculateDiscoveryProgress } from './calculateDiscoveryProgress.ts';
import { getDiscoveryStatus } from './getDiscoveryStatus.ts';

const { RUNNING, STOPPED, COMPLETED } = DiscoveryStatus;
const deviceState = 'wallet@A:1';

const createRecord = (fields: Partial<DiscoveryRecord>) =>
  ({ deviceState, status: COMPLETED, failed: [], networks: ['doge'], ...fields }) as DiscoveryRecord;

/**
 * Symbol and type match the doge network entry, so getNetworkProgress takes its search as over.
 */
const failAt = (index: number) => [{ index, symbol: 'doge', accountType: 'normal', error: 'Lost' } as const];

// An empty hidden account ends the search and is counted itself, so 4 used ones give 5 of 5, while
// a failure adds none and gives 4 of 4. At 100 the limit ends the search, so no further account is
// expected.
test.each([
  [4, 'nothing yet', 4, 10],
  [4, 'an empty one', 5, 5],
  [4, 'a failure', 4, 4],
  [11, 'nothing yet', 11, 12],
  [11, 'an empty one', 12, 12],
  [11, 'a failure', 11, 11],
  [99, 'nothing yet', 99, 100],
  // A server may call every account used.
  [100, 'nothing yet', 100, 100],
])('%i used accounts and then %s count as %i of %i', (used, end, loaded, total) => {
  const accounts = Array.from({ length: used }, (_, index) => createAccount({ symbol: 'doge', index }));
  if (end === 'an empty one') {
    accounts.push(createAccount({ symbol: 'doge', index: used, empty: true, visible: false }));
  }
  const record = createRecord({ failed: end === 'a failure' ? failAt(used) : [] });
  expect(calculateDiscoveryProgress(record, accounts)).toEqual({ deviceState, loaded, total });
});

// Some rows also meet a later condition, to pin the order of the checks: the running record has a
// failure as well, and the unavailable device comes with an error that would otherwise read
// discovery-failed.
test.each<[string | undefined, Partial<AppDevice>, Partial<DiscoveryRecord>]>([
  ['auth-failed', { state: undefined, authFailed: true }, {}],
  ['auth-confirm-failed', { authConfirm: true }, {}],
  ['auth', { state: undefined }, {}],
  ['discovery', {}, { status: RUNNING, failed: failAt(0) }],
  ['auth-confirm', {}, { authConfirm: true }],
  ['discovery-empty', {}, { networks: [] }],
  [
    'device-unavailable',
    { available: false },
    { status: STOPPED, error: 'x', errorCode: 'Device_InvalidState' },
  ],
  ['discovery-failed', {}, { failed: failAt(0) }],
  [undefined, {}, {}],
])('the status is %s for a device %j with a record %j', (type, device, record) => {
  expect(
    getDiscoveryStatus(createDevice({ state: deviceState, ...device }), createRecord(record))?.type,
  ).toBe(type);
});

test.each([
  ['complete, without the type that its device lacks', 3, false],
  ['incomplete, if its search had that type', 4, true],
])('an absent wallet that never told what its device lacks is %s', (_, searched, expected) => {
  const device = createDevice({ state: deviceState, connected: false, unavailableCapabilities: undefined });
  const accounts = (['normal', 'segwit', 'legacy'] as const).map((accountType) =>
    createAccount({ deviceState, symbol: 'btc', accountType, empty: true, visible: false }),
  );
  const state = createState({ devices: [device], wallet: { accounts } } as never);
  // Three types are finished. With 3 entries the types left are as many as the record never
  // listed, so nothing counts as missing; with 4 entries that allowance is one smaller, and a type
  // is still due.
  const record = createRecord({ networks: Array(searched).fill('btc') });
  expect(areAccountsMissing(state, record)).toBe(expected);
});
