/*
 * Checks which locks the store holds while foreground applications, device calls and a UI lock
 * come and go, and where the router ends up. Each test builds its own store, dispatches actions
 * and reads locks, router and history back. Many start from the device list opened above an
 * account, since that state has both a lock to free and a page to return to. Locks are compared as
 * whole arrays, so one that is held twice or left behind fails a test.
 */
import { expect, test } from 'vitest';
import { openModal } from '../actions/modal/modalActions.ts';
import { closeModalApp } from '../actions/router/closeModalApp.ts';
import { goto } from '../actions/router/goto.ts';
import { onLocationChange } from '../actions/router/onLocationChange.ts';
import { LOCK_DEVICE, LOCK_ROUTER } from '../tables/LOCKS.ts';
import { createTestStore, success, type TestStore } from '../testing/createTestStore.ts';
import { createReport } from '../testing/records.ts';

/**
 * The list may hold the same lock more than once, one entry for each holder, and the tests below
 * count on seeing those duplicates.
 */
const locks = ({ getState }: TestStore) => getState().orvel.locks;

/** Opens an account, and the list of devices above it. */
const openSwitchDevice = async () => {
  const store = createTestStore();
  await store.dispatch(goto('wallet-index', { symbol: 'btc', accountIndex: 0 }));
  await store.dispatch(goto('orvel-switch-device', { cancelable: true }));
  return store;
};

test('a foreground application holds the router and leaves no trace in the history', async () => {
  const store = await openSwitchDevice();
  expect(locks(store)).toEqual([LOCK_ROUTER]);
  expect(store.getState().router).toMatchObject({ app: 'switch-device', params: { cancelable: true } });
  // Only the start page and the account are recorded. The device list adds no entry of its own, so
  // the account is still the last one.
  expect(store.history.urls).toEqual(['/', '/accounts#/btc/0']);
  // A change of location is ignored as long as the router is locked.
  await store.dispatch(onLocationChange('/settings'));
  expect(store.getState().router.app).toBe('switch-device');
});

test.each<[string, (store: TestStore) => unknown, string]>([
  ['closing', ({ dispatch }) => dispatch(closeModalApp()), '/accounts#/btc/0'],
  ['going elsewhere', ({ dispatch }) => dispatch(goto('settings-index')), '/settings'],
  [
    'trying to go elsewhere under a modal',
    async ({ dispatch }) => {
      // The navigation under the modal is refused: the expected url is still that of the device
      // list, where `true` is its `cancelable` parameter. The router lock is gone all the same.
      dispatch(openModal({ type: 'log' }));
      await dispatch(goto('settings-index'));
    },
    '/switch-device#/true',
  ],
  [
    'deselecting the device',
    async ({ dispatch }) => {
      await dispatch({ type: '@orvel/select-device' });
      // Gives follow-up work in the microtask queue a turn before locks and url are read.
      await Promise.resolve();
    },
    '/accounts#/btc/0',
  ],
])('%s frees the router', async (_, leave, url) => {
  const store = await openSwitchDevice();
  await leave(store);
  expect(locks(store)).toEqual([]);
  expect(store.getState().router.url).toBe(url);
});

test('a locked page stays until its holder lets go', async () => {
  const { dispatch, getState } = createTestStore();
  // Not awaited at once, so that the test can first see that locking gives a promise. It resolves
  // with the action itself.
  const lock = dispatch({ type: '@orvel/lock-ui', payload: true });
  expect(lock).toBeInstanceOf(Promise);
  expect(await lock).toEqual({ type: '@orvel/lock-ui', payload: true });
  await dispatch(goto('settings-index'));
  // 'unknown' is where a fresh store starts, so the first `goto` had no effect. The same call
  // succeeds after the release, which shows that the lock alone held it back.
  expect(getState().router.app).toBe('unknown');
  dispatch({ type: '@orvel/lock-ui', payload: false });
  await dispatch(goto('settings-index'));
  expect(getState().router.app).toBe('settings');
});

test('one foreground application after the other holds one lock', async () => {
  const store = await openSwitchDevice();
  // The second application takes over the lock instead of adding an entry, so closing once is
  // enough to empty the list.
  await store.dispatch(goto('firmware-index'));
  expect(locks(store)).toEqual([LOCK_ROUTER]);
  // With `false` the history ends at '/accounts', without the '#/btc/0' that a plain close returns
  // to in the tests above.
  await store.dispatch(closeModalApp(false));
  expect(locks(store)).toEqual([]);
  expect(store.history.urls.at(-1)).toBe('/accounts');
});

test('a page that was loaded on a foreground application is left for the dashboard', async () => {
  const store = createTestStore();
  // Put into the history directly, as if the browser had started on this url. No page lies beneath
  // it, so closing has to fall back to the dashboard.
  store.history.urls.push('/firmware');
  await store.dispatch(goto('firmware-index'));
  await store.dispatch(closeModalApp());
  expect(store.getState().router).toMatchObject({ app: 'dashboard', url: '/' });
  expect(locks(store)).toEqual([]);
});

test.each<[string, () => unknown]>([
  ['answers', () => success({ state: 'wallet@A:1' })],
  ['refuses', () => ({ success: false, payload: { error: 'Cancelled' } })],
  ['breaks', () => Promise.reject(new Error('The page is gone'))],
])('a device call that %s frees the device, and the other holders keep it', async (_, answer) => {
  const seen: number[][] = [];
  const store = createTestStore({
    getDeviceState: () => {
      // Taken inside the call, this snapshot shows what is held while the device works, which
      // can't be seen from outside once the call is awaited.
      seen.push(locks(store));
      return answer() as never;
    },
  });
  // Discovery is one holder of the device and the call below is another. That makes two equal
  // entries during the call, and one after it, however the call ends.
  store.dispatch({ type: '@discovery/start', payload: { deviceState: 'wallet@A:1' } });
  await store.dispatch((_dispatch, _getState, { connect }) => connect.getDeviceState().catch(() => {}));
  expect(seen).toEqual([[LOCK_DEVICE, LOCK_DEVICE]]);
  expect(locks(store)).toEqual([LOCK_DEVICE]);
  store.dispatch({ type: '@discovery/stop', payload: { deviceState: 'wallet@A:1' } });
  store.dispatch({ type: '@orvel/lock-device', payload: false });
  expect(locks(store)).toEqual([]);
});

test('a new device is set up before it is selected', async () => {
  const store = createTestStore();
  store.dispatch({ type: 'device-connect', payload: createReport({ mode: 'initialize' }) });
  // Read without waiting: the router has already moved when `dispatch` returns, while the device
  // is selected only later.
  expect(store.getState().router.app).toBe('onboarding');
  expect(store.getState().orvel.device).toBeUndefined();
  // A timer fires after the pending microtasks, so promise chains begun by the connection that
  // need no timer of their own have run by then.
  await new Promise((resolve) => setTimeout(resolve));
  expect(store.getState().orvel.device).toMatchObject({ mode: 'initialize' });
  expect(locks(store)).toEqual([LOCK_ROUTER]);
});

test('a new device that is unplugged on its way to the set-up is not selected', async () => {
  const store = createTestStore();
  const device = createReport({ mode: 'initialize' });
  store.dispatch({ type: 'device-connect', payload: device });
  // Sent before the delayed selection of the previous test could happen, so the selection has to
  // notice that the device is gone.
  store.dispatch({ type: 'device-disconnect', payload: device });
  await new Promise((resolve) => setTimeout(resolve));
  expect(store.getState().orvel.device).toBeUndefined();
});

// An uninitialized device leads to onboarding in the tests above, but to the firmware application
// as soon as its firmware is 'required': that need comes first. 'unknown' means that the router
// hasn't moved.
test.each([
  ['without firmware', { mode: 'bootloader', features: { firmware_present: false } }, 'onboarding'],
  ['with old firmware in its bootloader', { mode: 'bootloader', firmware: 'required' }, 'firmware'],
  ['new with old firmware', { mode: 'initialize', firmware: 'required' }, 'firmware'],
  ['that is ready', {}, 'unknown'],
] as const)('a device %s leads to %s', async (_, report, app) => {
  const store = createTestStore();
  store.dispatch({ type: 'device-connect', payload: createReport(report) });
  await new Promise((resolve) => setTimeout(resolve));
  expect(store.getState().router.app).toBe(app);
});

test('a second click on the way to an update doesn’t let the user leave it', async () => {
  const store = createTestStore();
  // The second round opens an application that is already open. It must neither add a second lock
  // nor release the first.
  for (let click = 0; click < 2; click++) await store.dispatch(goto('firmware-index', { cancelable: true }));
  expect(locks(store)).toEqual([LOCK_ROUTER]);
});
