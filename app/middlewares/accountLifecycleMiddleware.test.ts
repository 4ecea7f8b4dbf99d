/*
 * Drives a test store with actions and checks what follows from them: the selected account, a
 * signed payment, the backend subscriptions, the balance history and the servers given to the
 * core. Most tests begin with `open`, which fills the state with one wallet and then visits an
 * accounts page. The last one builds its own state, since it needs only the wallet settings.
 */
import { expect, test } from 'vitest';
import type { AppAction } from '../actions/AppAction.ts';
import { updateAccount } from '../actions/account/accountActions.ts';
import { forgetDevice } from '../actions/device/deviceActions.ts';
import { updateOnlineStatus } from '../actions/orvel/orvelActions.ts';
import type { AppDevice } from '../state/AppDevice.ts';
import { createDeferred } from '../state/createDeferred.ts';
import type { DiscoveryRecord } from '../state/wallet/DiscoveryRecord.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { createState } from '../testing/createState.ts';
import { type Answer, createTestStore, success } from '../testing/createTestStore.ts';
import { createAccount, createDevice } from '../testing/records.ts';

const first = createAccount();
/**
 * Index 2 exists for each account type, but empty and hidden, so the address `#/btc/2` must still
 * end in `account-not-exists`.
 */
const accounts = [
  first,
  createAccount({ descriptor: 'second', index: 1 }),
  ...(['normal', 'taproot', 'segwit', 'legacy'] as const).map((accountType) =>
    createAccount({ descriptor: `last ${accountType}`, accountType, index: 2, empty: true, visible: false }),
  ),
];

interface Changes {
  device?: Partial<AppDevice>;
  discovery?: Partial<DiscoveryRecord>;
  answers?: Record<string, Answer>;
}

/** A remembered wallet whose device is away, so that no discovery runs. */
const open = (hash: string, changes: Changes = {}) => {
  const { deviceState } = first;
  // Changes are spread last, so even an explicit `state: undefined` replaces the wallet's state;
  // the two `auth` cases depend on that.
  const device = createDevice({ state: deviceState, connected: false, remember: true, ...changes.device });
  // Unless changed, a search that is over: 3 of 3 loaded, nothing failed, and `btc` as its one
  // network. That is why `#/ltc/0` is answered with `account-not-enabled`.
  const record: DiscoveryRecord = {
    ...{ deviceState, authConfirm: false, index: 0, total: 3, loaded: 3, bundleSize: 0 },
    ...{ status: DiscoveryStatus.COMPLETED, failed: [], networks: ['btc'], ...changes.discovery },
  };
  const store = createTestStore(changes.answers, {
    state: createState({
      orvel: { device, loaded: true },
      devices: [device],
      wallet: { accounts, discovery: [record] },
    }),
  });
  // The hash picks the account: `#/btc/1` names symbol and index, `#/btc/0/legacy` adds the
  // account type, and an empty hash falls to the first account.
  store.dispatch({ type: '@router/location-change', url: `/accounts${hash}` });
  // `selected` is a function so that each call reads the current state, not the one at opening.
  return { ...store, device, selected: () => store.getState().wallet.selectedAccount };
};

const failed = [{ symbol: 'btc', accountType: 'legacy', index: 0, error: 'Lost' } as const];
const { RUNNING, STOPPED } = DiscoveryStatus;

// One missing account has several answers, depending on the search: `#/btc/7` is loading while it
// runs and an error once it has stopped with one. `toMatchObject` checks just the fields given,
// but a plain `mode` array has to match in length and order; `arrayContaining` lets other modes
// stand beside the one named.
test.each<[string, Changes, object]>([
  ['', {}, { account: first, mode: ['backend-disconnected', 'device-disconnected'] }],
  ['#/btc/1', {}, { account: { descriptor: 'second' } }],
  [
    '#/btc/0',
    { discovery: { status: RUNNING } },
    { mode: expect.arrayContaining(['account-loading-others']) },
  ],
  ['#/btc/2', {}, { loader: 'account-not-exists' }],
  ['#/btc/7', { discovery: { status: RUNNING } }, { loader: 'account-loading' }],
  ['#/btc/7', { discovery: { status: STOPPED, error: 'Lost' } }, { loader: 'discovery-error' }],
  ['#/btc/0/legacy', { discovery: { failed } }, { loader: 'account-not-loaded' }],
  ['#/ltc/0', {}, { loader: 'account-not-enabled', network: { symbol: 'ltc' } }],
  ['', { discovery: { networks: [] } }, { loader: 'discovery-empty' }],
  ['', { device: { state: undefined } }, { loader: 'auth' }],
  ['', { device: { state: undefined, authFailed: true } }, { loader: 'auth-failed' }],
])('the address "%s" with %j selects %j', (hash, changes, expected) => {
  expect(open(hash, changes).selected()).toMatchObject(expected);
});

test('the selection changes with what the pages show, and only then', () => {
  const { dispatch, selected } = open('#/btc/0');
  const before = selected();
  dispatch(updateAccount({ ...first, history: { total: 9 } }));
  // `toBe` compares identity: a changed history total must leave the very same selection object,
  // or its readers would render for nothing.
  expect(selected()).toBe(before);
  dispatch(updateAccount({ ...first, availableBalance: '5' }));
  expect(selected().account?.availableBalance).toBe('5');
});

test('an account says that its backend is away while the whole machine is offline, too', () => {
  const { dispatch, selected } = open('#/btc/0');
  dispatch(updateOnlineStatus(false));
  // Moving to another account forces a new selection while offline; otherwise the mode found
  // before the machine went offline could satisfy the check.
  dispatch({ type: '@router/location-change', url: '/accounts#/btc/1' });
  expect(selected()).toMatchObject({ mode: expect.arrayContaining(['backend-disconnected']) });
});

// The payment survives on the send page of its own account and during a device switch. It is
// dropped on the way to another account or to the settings.
test.each([
  ['/accounts/send#/btc/0', true],
  ['/switch-device', true],
  ['/accounts#/btc/1', false],
  ['/settings', false],
])('on the way to %s a signed payment is kept: %s', (url, isKept) => {
  const { dispatch, getState } = open('#/btc/0');
  // Puts a signed payment into the state, without which the cases expecting `false` would pass for
  // no reason.
  dispatch({ type: '@send/request-push-transaction', payload: { tx: '00', coin: 'btc' } });
  dispatch({ type: '@router/location-change', url });
  expect(!!getState().wallet.send.signedTx).toBe(isKept);
});

test('a backend watches the accounts that remain, and is closed after the last', () => {
  const { dispatch, calls } = open('');
  // Emptied in place, because `calls` is the array that the store goes on filling; this drops the
  // calls made while opening.
  calls.length = 0;
  // Removes all but the first account, hidden ones included, so the new subscription names just
  // its descriptor. The second removal leaves none, and the backend is disconnected.
  dispatch({ type: '@account/remove', payload: accounts.slice(1) });
  dispatch({ type: '@account/remove', payload: [first] });
  expect(calls).toEqual([
    { method: 'blockchainSubscribe', params: { coin: 'btc', accounts: [{ descriptor: 'xpub' }] } },
    { method: 'blockchainDisconnect', params: { coin: 'btc' } },
  ]);
});

test('a balance history that comes after its wallet was forgotten is dropped', async () => {
  // Holds the answer back until the test resolves it, so that the wallet can be forgotten between
  // request and reply.
  const history = createDeferred<ReturnType<Answer>>();
  const answers = { blockchainGetAccountBalanceHistory: async () => await history.promise };
  const { dispatch, getState, device, selected } = open('#/btc/0', { answers });
  // Shows that the request is under way; without this, the test could pass with no late answer to
  // drop.
  expect(getState().wallet.graph.isLoading).toBe(true);
  dispatch(forgetDevice(device));
  history.resolve(success([{ time: 1_600_000_000, txs: 1, received: '1', sent: '0', rates: {} }]));
  // The answer is handled asynchronously, after `resolve` has returned, hence the polling.
  await expect.poll(() => getState().wallet.graph.isLoading).toBe(false);
  expect(getState().wallet).toMatchObject({ accounts: [], discovery: [], graph: { data: [] } });
  expect(selected().account).toBeUndefined();
});

/**
 * `btc` has a plain and a Tor server and `ltc` a Tor one alone, so clearing the Tor servers leaves
 * the first with one and the second with an empty list. `ledger` isn't in the initial settings.
 */
const own = { coin: 'btc', url: 'https://own.example' };
const onion = { coin: 'btc', url: 'http://btc.onion', tor: true } as const;
const ledger = { coin: 'xrp', url: 'wss://ledger.example' };
const other = { coin: 'ltc', url: 'http://ltc.onion', tor: true } as const;

// Each case lists the coins that the core must be told about, with their full remaining servers.
// Removing `own` changes `btc` alone, so `ltc` gets no call.
test.each<[AppAction, Record<string, string[]>]>([
  [{ type: '@wallet-settings/clear-tor-tallymoor-urls' }, { btc: [own.url], ltc: [] }],
  [{ type: '@wallet-settings/remove-tallymoor-url', payload: own }, { btc: [onion.url] }],
  [{ type: '@wallet-settings/add-tallymoor-url', payload: ledger }, { xrp: [ledger.url] }],
  [
    { type: '@wallet-settings/set-tallymoor-urls', payload: [own] },
    { btc: [own.url], ltc: [] },
  ],
])('after %j the core has the servers of the settings', (action, servers) => {
  const state = createState({ wallet: { settings: { tallymoorUrls: [own, onion, other] } } });
  const { dispatch, calls } = createTestStore({}, { state });
  dispatch(action);
  // The whole list is compared, in order, so a call for an unchanged coin would fail the test.
  // Coins left without servers are still sent, with an empty `url` list.
  expect(calls.map(({ params }) => params)).toEqual(
    Object.entries(servers).map(([coin, url]) => ({
      coin,
      veskar: { type: coin === 'xrp' ? 'ripple' : 'tallymoor', url },
    })),
  );
});
