/*
 * Checks what happens to running device calls when the user changes page, selects another wallet
 * or unplugs the device. Where timing matters, a test holds the device's answer back in a promise
 * and releases it through a captured function such as open, fail or cancel. Events like
 * device-connect start work that their dispatch doesn't wait for, so the results are polled from
 * the state. The recorded calls and toasts then show that a question was asked the right number of
 * times and that leaving raised no error.
 */
import type { Response } from '@orvel/connect';
import { expect, test } from 'vitest';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, failure, success } from '../../testing/createTestStore.ts';
import { createAccount, createDevice, createReport } from '../../testing/records.ts';
import { showAccount } from '../../testing/showAccount.ts';
import { initMetadata } from '../labeling/initMetadata.ts';
import { onCancel } from '../modal/modalActions.ts';
import { showAddress } from '../receive/showAddress.ts';
import { goto } from '../router/goto.ts';
import { signMessageAction } from '../signMessage/signMessageActions.ts';
import type { Thunk } from '../Thunk.ts';
import { getComposeAddressPlaceholder } from '../trade/getComposeAddressPlaceholder.ts';
import { applySettings } from './applySettings.ts';
import { changePin } from './changePin.ts';
import { createDeviceInstance } from './createDeviceInstance.ts';
import { selectDevice } from './selectDevice.ts';
import { wipeDevice } from './wipeDevice.ts';

const account = createAccount();
const own = createDevice({ state: 'wallet@A:1' });
/**
 * Unplugged, with an id of its own and an empty path, so selecting it leaves the first device.
 */
const other = createDevice({ id: 'B', path: '', connected: false, state: 'wallet@B:1' });

/** The first of two devices, whose answers come when it is cancelled. */
const createStore = () => {
  const shown = createState(showAccount(account, { device: { features: createReport().features } }));
  let cancel: ((reason: string) => void) | undefined;
  // Never settles by itself. Each new question replaces cancel, so a cancellation reaches only the
  // latest one.
  const ask = () =>
    new Promise<never>((resolve) => {
      // The reason becomes the error, by which showFailure knows that the user has left and stays
      // silent. The code matters to wipeDevice: one that begins with Method_ counts as a refusal,
      // so the device isn't asked whether it was erased.
      cancel = (error) => resolve({ success: false, payload: { error, code: 'Method_Cancel' } } as never);
    });
  return createTestStore(
    {
      getAddress: ask,
      signMessage: ask,
      cipherKeyValue: ask,
      changePin: ask,
      wipeDevice: ask,
      applySettings: ask,
      getFeatures: () => success({}),
      cancel: (reason) => void cancel?.(reason) as never,
    },
    { state: { ...shown, devices: [...shown.devices, other] } },
  );
};

// Each row has a name, the slow question and the way of leaving. Selecting another device leaves
// the wallet, for which findCalls matches the calls of both places, while leaving a page matches
// only those of the page.
test.each<[string, Thunk<Promise<unknown>>, Thunk<Promise<unknown>>]>([
  ['an address, and opens another page', showAddress('m/84', 'bc1'), goto('settings-index')],
  ['an address, and selects another device', showAddress('m/84', 'bc1'), selectDevice(other)],
  ['a price, and opens another page', getComposeAddressPlaceholder(account), goto('settings-index')],
  ['a signature, and opens another page', signMessageAction('m/84', 'Hello'), goto('settings-index')],
  ["its labels' key, and selects another device", initMetadata(), selectDevice(other)],
  ['another PIN, and selects another device', changePin(), selectDevice(other)],
  ['a wipe, and selects another device', wipeDevice(), selectDevice(other)],
  ['another name, and opens another page', applySettings({ label: 'New' }), goto('settings-index')],
  ['a hidden wallet, and selects another device', createDeviceInstance(own), selectDevice(other)],
])('a user who asks a slow device for %s has changed their mind', async (_, ask, leave) => {
  const { dispatch, getState, calls, toasts } = createStore();
  const before = getState();
  // Not awaited here: the question settles only through the cancellation that leaving brings, so
  // waiting for it first would hang.
  const result = dispatch(ask);
  await Promise.all([dispatch(leave), result]);
  // One cancellation is enough, however many steps the leaving takes.
  expect(calls.filter(({ method }) => method === 'cancel')).toHaveLength(1);
  // The device is free again, no dialog is left behind and the interruption isn't reported as a
  // failure.
  expect([getState().orvel.locks, getState().modal.context, toasts]).toEqual([[], '@modal/context-none', []]);
  // A row changes either the application or the device, so the pair is compared as a whole.
  expect([getState().router.app, getState().orvel.device?.id]).not.toEqual([
    before.router.app,
    before.orvel.device?.id,
  ]);
  // No refusal.
  expect(getState().devices.find(({ id }) => id === 'A')?.metadata.status).toBe('disabled');
});

test('a wallet is opened once the call of an unplugged one has ended', async () => {
  let fail = () => {};
  // The state is built from the path, so wallet@1:0 and wallet@2:0 tell which of the two devices
  // was opened.
  const { dispatch, getState } = createTestStore({
    changePin: () =>
      new Promise((resolve) => {
        fail = () => resolve({ success: false, payload: { error: 'Device disconnected' } });
      }),
    getDeviceState: ({ device }) => success({ state: `wallet@${device.path}:0` }),
    getAccountInfo: () => success([]),
    getFeatures: () => success({}),
  });
  await dispatch(goto('wallet-index'));
  dispatch({ type: 'device-connect', payload: createReport() });
  await expect.poll(() => getState().orvel.device?.state).toBe('wallet@1:0');
  dispatch({ type: 'device-connect', payload: createReport({ id: 'B', path: '2' }) });
  // Waits until the first wallet is done with its own calls, so that the PIN call below is the one
  // that holds the device.
  await expect.poll(() => getState().orvel.locks).toEqual([]);

  const call = dispatch((_dispatch, _getState, { connect }) => connect.changePin());
  // The device goes while its call is still pending, and the answer comes only afterwards. The
  // second wallet has to be opened after that end without any further event.
  dispatch({ type: 'device-disconnect', payload: createReport() });
  fail();
  await call;
  await expect.poll(() => getState().orvel.device?.state).toBe('wallet@2:0');
});

test('a wallet that is being opened when the user goes to its accounts is opened once', async () => {
  let open = () => {};
  // The answer is held until the user has reached the accounts, so the page change falls in the
  // middle of the opening.
  const { dispatch, getState, calls, toasts } = createTestStore({
    getDeviceState: () =>
      new Promise((resolve) => {
        open = () => resolve(success({ state: 'wallet@A:0' }));
      }),
    getAccountInfo: () => success([]),
    getFeatures: () => success({}),
  });
  dispatch({ type: '@router/location-change', url: '/' });
  dispatch({ type: 'device-connect', payload: createReport() });
  await dispatch(goto('wallet-index'));
  open();
  await expect.poll(() => getState().wallet.discovery[0]?.status).toBe(DiscoveryStatus.COMPLETED);
  // Both the connection and the accounts have a reason to open the wallet. A second question would
  // make this 2.
  expect(calls.filter(({ method }) => method === 'getDeviceState')).toHaveLength(1);
  expect(toasts).toEqual([]);
});

test('a wallet that is selected on the way to its accounts is opened there, once', async () => {
  const asked: string[] = [];
  let cancel = (_reason: string) => {};
  const { dispatch, getState, toasts } = createTestStore({
    getDeviceState: ({ device }) => {
      // Notes the device and the application at the time of the question, which shows where each
      // wallet was opened from.
      asked.push(`${device.path} at ${getState().router.app}`);
      // The second device answers at once, while the first stays silent until it is cancelled.
      if (device.path === '2') return success({ state: 'wallet@B:0' });
      return new Promise((resolve) => {
        cancel = (error) => resolve({ success: false, payload: { error } });
      });
    },
    cancel: (reason) => cancel(reason) as never,
    getAccountInfo: () => success([]),
    getFeatures: () => success({}),
  });
  await dispatch(goto('wallet-index'));
  dispatch({ type: 'device-connect', payload: createReport() });
  dispatch({ type: 'device-connect', payload: createReport({ id: 'B', path: '2' }) });
  const second = getState().devices.find(({ id }) => id === 'B');
  // The first device must have its question before the user leaves, or there would be nothing to
  // interrupt.
  await expect.poll(() => asked).toHaveLength(1);
  // All of it before the device has dropped its question.
  await Promise.all([
    dispatch(goto('settings-index')),
    dispatch(selectDevice(second)),
    dispatch(goto('orvel-index')),
  ]);
  await expect.poll(() => getState().wallet.discovery[0]?.status).toBe(DiscoveryStatus.COMPLETED);
  // The second device is asked once, from the last page. The settings, which were passed on the
  // way, asked nothing.
  expect(asked).toEqual(['1 at wallet', '2 at dashboard']);
  expect(toasts).toEqual([]);
});

// Turning back records both addresses in order, while two clicks on the same page record only one.
test.each<[string, RouteName[], string, string[]]>([
  ['turns back', ['settings-index', 'wallet-index'], 'wallet', ['/settings', '/accounts']],
  ['clicks twice', ['settings-index', 'settings-index'], 'settings', ['/settings']],
])('a user who %s before a device is free gets where the last click leads', async (_, names, app, urls) => {
  const { dispatch, getState, history } = createStore();
  await dispatch(goto('wallet-index'));
  // Keeps the device busy, so that the page changes below have a call to interrupt. It settles
  // only when cancelled and therefore isn't awaited.
  void dispatch(showAddress('m/84', 'bc1'));
  // Drops the address of the first page change, so that only the clicks under test are compared.
  history.urls.length = 0;
  // All clicks are dispatched before any of them has finished.
  await Promise.all(names.map((name) => dispatch(goto(name))));
  expect([getState().router.app, history.urls]).toEqual([app, urls]);
});

// Both rows unplug the first device while its question is pending. They differ in whether the same
// id or another one comes next.
test.each<[string, (plug: Record<'plug' | 'unplug', (id: string) => void>) => void, string]>([
  ['that is plugged in again', ({ plug, unplug }) => [unplug('A'), plug('A')], 'A'],
  ['that makes room for another one', ({ plug, unplug }) => [unplug('A'), plug('B')], 'B'],
])('a device %s before its call has ended is selected and opened', async (_, change, id) => {
  let cancel = (_reason: string) => {};
  const { dispatch, getState } = createTestStore({
    // Only the device at path 1 keeps its question open. Whatever is plugged in second answers at
    // once.
    getDeviceState: ({ device }) =>
      device.path === '1'
        ? new Promise((resolve) => {
            cancel = (error) => resolve({ success: false, payload: { error } });
          })
        : success({ state: `wallet@${id}:0` }),
    cancel: (reason) => cancel(reason) as never,
    getAccountInfo: () => success([]),
    getFeatures: () => success({}),
  });
  // Each plugging takes a new path: A gets 1, and the next device gets 2 even if it is A again.
  // Unplugging names the latest path, so it has to come before the next plugging.
  let path = 0;
  const plug = (device: string) =>
    dispatch({ type: 'device-connect', payload: createReport({ id: device, path: `${++path}` }) });
  const unplug = (device: string) =>
    dispatch({ type: 'device-disconnect', payload: createReport({ id: device, path: `${path}` }) });
  await dispatch(goto('wallet-index'));
  plug('A');
  change({ plug, unplug });
  await expect.poll(() => getState().orvel.device).toMatchObject({ id, path: '2', state: `wallet@${id}:0` });
});

test('the passphrase of an empty hidden wallet is confirmed by its accounts, and asked for again if nobody has answered', async () => {
  const asked: string[] = [];
  // Holds the resolver of the latest question. Both the cancellation and the test's own answer go
  // through it.
  let end = (_answer: Response<object>) => {};
  const wait = () =>
    new Promise<Response<object>>((resolve) => {
      end = resolve;
    });
  const device = createDevice({ state: 'wallet@A:1', instance: 1, useEmptyPassphrase: false });
  const { dispatch, getState, toasts } = createTestStore(
    {
      getDeviceState: () => {
        asked.push(getState().router.app);
        return wait();
      },
      // Leaving answers the open question with a failure, as a cancelled device would.
      cancel: (reason) => end(failure(reason)) as never,
      getAccountInfo: () => success([]),
      getFeatures: () => success({}),
    },
    {
      state: createState({
        orvel: { device },
        devices: [device, other],
        wallet: { settings: { enabledNetworks: [] } },
      } as never),
    },
  );
  await dispatch(goto('wallet-index'));
  await expect.poll(() => asked).toEqual(['wallet']);
  // Leaves with the passphrase still unconfirmed. The return must ask a second time, which makes
  // two entries, both from the accounts.
  await dispatch(selectDevice(other));
  await dispatch(selectDevice(device));
  await expect.poll(() => asked).toEqual(['wallet', 'wallet']);
  // Answers with the state that the wallet already has, which confirms that the same passphrase
  // was entered.
  end(success({ state: device.state }));
  await expect.poll(() => getState().orvel.locks).toEqual([]);
  expect(getState().orvel.device).toMatchObject({ authConfirm: false, available: true });
  expect(toasts).toEqual([]);
});

test('a wallet whose user leaves while its device gives the key of its labels is searched after the return', async () => {
  let give = () => {};
  const { dispatch, getState, calls } = createTestStore(
    {
      cipherKeyValue: () =>
        new Promise((resolve) => {
          give = () => resolve(success({ value: 'ab'.repeat(32) }));
        }),
      getAccountInfo: () => success([]),
      getFeatures: () => success({}),
    },
    { state: createState({ orvel: { device: own }, devices: [own], metadata: { enabled: true } } as never) },
  );
  const isSearched = () => calls.some(({ method }) => method === 'getAccountInfo');
  await dispatch(goto('wallet-index'));
  // The one lock shows that the key has been asked for and the answer is still pending.
  await expect.poll(() => getState().orvel.locks).toHaveLength(1);
  // The question for the key outlives this page change, and its answer still enables the labels.
  await dispatch(goto('settings-index'));
  give();
  await expect.poll(() => getState().devices[0]?.metadata.status).toBe('enabled');
  await expect.poll(() => getState().orvel.locks).toEqual([]);
  // The key has arrived and the device is free, yet no accounts are searched while the settings
  // are open.
  expect(isSearched()).toBe(false);
  // The program has asked where to keep the labels.
  dispatch(onCancel());
  // The return alone must start the search that was left out.
  await dispatch(goto('wallet-index'));
  await expect.poll(isSearched).toBe(true);
});

test('a wallet that its device has refused to open is asked for again by its accounts, not on the way out', async () => {
  // Refuses every time and at once, so the count grows with each attempt to open the wallet.
  const { dispatch, getState, calls } = createTestStore({ getDeviceState: () => failure('Cancelled') });
  const countAsked = () => calls.filter(({ method }) => method === 'getDeviceState').length;
  await dispatch(goto('wallet-index'));
  dispatch({ type: 'device-connect', payload: createReport() });
  await expect.poll(() => getState().orvel.device?.authFailed).toBe(true);
  await dispatch(goto('settings-index'));
  // Leaving the accounts must not count as another attempt.
  expect(countAsked()).toBe(1);
  await dispatch(goto('wallet-index'));
  // Read without polling: the second question has been asked by the time the page change resolves.
  expect(countAsked()).toBe(2);
});

test('a dialog about one device outlives the other', () => {
  const { dispatch, getState } = createTestStore();
  const [device, duplicate] = [createDevice(), createDevice({ instance: 2 })];
  dispatch({
    type: '@modal/open-user-context',
    payload: { type: 'passphrase-duplicate', device, duplicate },
  });
  // The dialog must close only for the device that it is about, so another one is unplugged first.
  dispatch({ type: 'device-disconnect', payload: other });
  expect(getState().modal.context).toBe('@modal/context-user');
  dispatch({ type: 'device-disconnect', payload: device });
  expect(getState().modal.context).toBe('@modal/context-none');
});
