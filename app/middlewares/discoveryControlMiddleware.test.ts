/*
 * Runs the middleware in a test store against a faked connect, in two settings. In the first, a
 * discovery hangs on a call that the test ends by hand, so that dialogs, selections and failures
 * can arrive while it runs. In the second, a wallet whose search is complete is opened on an
 * account page, and the requested bundles show what is searched again. Background work is awaited
 * by polling the state or the calls.
 */
import { expect, test } from 'vitest';
import { updateAccount } from '../actions/account/accountActions.ts';
import { selectDevice } from '../actions/device/selectDevice.ts';
import { openModal } from '../actions/modal/modalActions.ts';
import { goto } from '../actions/router/goto.ts';
import { createDeferred } from '../state/createDeferred.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore, failure, success } from '../testing/createTestStore.ts';
import { createAccount, createDevice } from '../testing/records.ts';
import { computeSelectedAccount } from '../utils/account/computeSelectedAccount.ts';
import type { BundleItem } from '../utils/discovery/buildDiscoveryBundle.ts';

const { RUNNING, STOPPED, COMPLETED } = DiscoveryStatus;
const first = createDevice({ state: 'first@A:0' });
const second = createDevice({ id: 'B', path: '2', state: 'second@B:0' });

/** The first wallet's discovery runs, and each of its calls waits until it is ended. */
const start = async () => {
  let call = createDeferred<string>();
  const store = createTestStore(
    {
      // A new deferred replaces the last one at each call, so cancel and fail end the call that
      // was made most recently. The text it resolves with becomes the error of the failed
      // response.
      getAccountInfo: () => {
        call = createDeferred();
        return call.promise.then(failure);
      },
      cancel: (reason) => success(call.resolve(reason)),
    },
    { state: createState({ orvel: { device: first }, devices: [first, second] }) },
  );
  // Entering a page with accounts makes a discovery due. The device already has a state, so the
  // middleware skips the authorization and goes straight to the search.
  await store.dispatch(goto('wallet-index'));
  return { ...store, fail: (error: string) => call.resolve(error) };
};

test("a discovery answers the core's confirmations itself, and leaves the user's dialog open", async () => {
  const { dispatch, getState, calls } = await start();
  dispatch(openModal({ type: 'log' }));
  // This request is answered and returned without being passed to next, so it can't replace the
  // open log dialog. The close event after it is swallowed because a discovery runs while the
  // modal belongs to the user.
  dispatch({ type: 'ui-request_confirmation', payload: { view: 'no-backup' } });
  dispatch({ type: 'ui-close_window' });
  expect(calls.at(-1)).toEqual({
    method: 'uiResponse',
    params: { type: 'ui-receive_confirmation', payload: true },
  });
  expect(getState().modal).toMatchObject({ payload: { type: 'log' } });
});

test('another wallet is selected once the discovery has stopped, and gets its own', async () => {
  const { dispatch, getState, toasts } = await start();
  const selection = dispatch(selectDevice(second));
  // The selection is held until the discovery has stopped, so right after the dispatch the first
  // device is still selected.
  expect(getState().orvel.device?.id).toBe('A');
  await selection;
  expect(getState().orvel.device?.id).toBe('B');
  // Locks would add up here if the stopped discovery had kept its own.
  expect(getState().orvel.locks).toHaveLength(1);
  expect(getState().wallet.discovery.map(({ status }) => status)).toEqual([STOPPED, RUNNING]);
  // An interruption also ends the open call with an error, but it was asked for and must not be
  // reported like a real failure.
  expect(toasts).toEqual([]);
});

test('a selection that fails leaves the way free for what waits behind it', async () => {
  const { dispatch, getState, subscribe } = await start();
  // The listener throws when B first shows up as the selected device, which makes the held action
  // itself fail. It unsubscribes before that, so later actions don't fail too.
  const stop = subscribe(() => {
    if (getState().orvel.device?.id !== 'B') return;
    stop();
    throw new Error('A listener fails');
  });
  const selection = dispatch(selectDevice(second));
  // This comes while the selection is still held and has to queue behind it. The queue waits with
  // allSettled, so a rejected turn lets the next one begin.
  void dispatch(goto('settings-index'));
  await expect(selection).rejects.toThrow('A listener fails');
  await expect.poll(() => getState().router.app).toBe('settings');
});

test('a call that fails stops the discovery, says why and frees the device', async () => {
  const { getState, toasts, calls, fail } = await start();
  fail('The device is busy');
  await expect.poll(() => getState().wallet.selectedAccount).toMatchObject({ loader: 'discovery-error' });
  expect(toasts).toMatchObject([{ entry: { type: 'discovery-error', error: 'The device is busy' } }]);
  expect(calls.at(-1)).toMatchObject({ method: 'getFeatures', params: { keepSession: false } });
  expect(getState().orvel.locks).toEqual([]);
});

const deviceState = first.state!;
const used = createAccount({ deviceState, symbol: 'doge', index: 0 });
/**
 * An empty, hidden account is what a search ends with. Once it becomes visible, index 2 is the
 * next to look for.
 */
const last = createAccount({
  deviceState,
  symbol: 'doge',
  index: 1,
  descriptor: 'xpub2',
  key: 'xpub2-doge',
  empty: true,
  visible: false,
});

/** A wallet that was searched for its accounts of one type, on a page that shows them. */
const open = async (connected: boolean, enabledNetworks: string[], accounts = [used, last]) => {
  const device = { ...first, connected };
  // The record is complete for doge alone, with 2 of 2 loaded, so a new search needs either
  // another network or a change to the last account.
  const record = { deviceState, status: COMPLETED, networks: ['doge'], failed: [], loaded: 2, total: 2 };
  const store = createTestStore(
    { getAccountInfo: () => failure('No server') },
    {
      state: createState({
        orvel: { device },
        devices: [device],
        wallet: { accounts, discovery: [record], settings: { enabledNetworks } },
      } as never),
    },
  );
  await store.dispatch(goto('wallet-index', { symbol: 'doge', accountIndex: 1, accountType: 'normal' }));
  // Flattens the bundles of the account calls into strings such as "doge 2", the coin followed by
  // the account index.
  const getSearched = () =>
    store.calls.flatMap(({ method, params }) =>
      method === 'getAccountInfo'
        ? (params as { bundle: BundleItem[] }).bundle.map(({ coin, index }) => `${coin} ${index}`)
        : [],
    );
  return { ...store, getSearched };
};

test('an absent wallet says which of its accounts nobody has looked for', async () => {
  const { getState } = await open(false, ['doge']);
  expect(computeSelectedAccount(getState())).toMatchObject({ loader: 'account-not-exists' });
  // With only index 0 stored, nothing shows that index 1 was ever looked for, so it counts as
  // missing. Above, its hidden record proves that it was searched and found empty.
  const cut = await open(false, ['doge'], [used]);
  expect(computeSelectedAccount(cut.getState())).toMatchObject({ loader: 'account-missing' });
});

test('a wallet is searched for the coins that its device has learned, and behind an account that was the last', async () => {
  // The record knows nothing of zec, so its search has to start at index 0.
  const updated = await open(true, ['doge', 'zec']);
  await expect.poll(() => updated.getSearched()).toContain('zec 0');

  const { dispatch, getState, getSearched } = await open(true, ['doge']);
  // A due discovery is put off while the device is locked, so the update waits until the locks are
  // gone.
  await expect.poll(() => getState().orvel.locks).toEqual([]);
  expect(getSearched()).toEqual([]);
  dispatch(updateAccount({ ...last, empty: false, visible: true }));
  await expect.poll(getSearched).toEqual(['doge 2']);
});
