/*
 * Runs whole sequences of actions through a test store and checks what the middlewares and
 * reducers make of them together. The store also records toasts, dismissed toasts and calls to the
 * core, so effects outside the state can be checked too. Most sequences start with a device
 * report, because the later steps need a selected device. Their order matters: several tests
 * depend on which device came first or which wallet was remembered before a disconnect.
 */
import { expect, test, vi } from 'vitest';
import type { AppAction } from '../actions/AppAction.ts';
import { forgetDevice, toggleRememberDevice } from '../actions/device/deviceActions.ts';
import { setEditing } from '../actions/labeling/metadataActions.ts';
import { openDeferredModal } from '../actions/modal/modalActions.ts';
import { addEvent, addToast } from '../actions/notifications/addNotification.ts';
import { closeModalApp } from '../actions/router/closeModalApp.ts';
import { goto } from '../actions/router/goto.ts';
import { createTestStore, success, type TestStore } from '../testing/createTestStore.ts';
import { createAccount, createReport, createTransaction } from '../testing/records.ts';

/**
 * The list has the newest entry first, and so have the types.
 */
const types = ({ getState }: TestStore) => getState().notifications.map(({ type }) => type);
const logged = ({ getState }: TestStore, type: string) =>
  getState().log.entries.filter(({ action }) => action.type === type);

test('a toast closes with its entry, and its entry with the toast', () => {
  const store = createTestStore();
  store.dispatch(addToast({ type: 'error', error: 'Failed: assertType: no text' }));
  store.dispatch(
    addToast({ type: 'coin-scheme-protocol', scheme: 'bitcoin', address: 'a', autoClose: false }),
  );
  // The toasts are in the order they were added, unlike the notifications. The first gets the
  // default of 5000 ms, while the second keeps its own false and stays until something closes it.
  const [first, second] = store.toasts;
  expect(first).toMatchObject({ entry: { error: '' }, options: { autoClose: 5000 } });
  expect(second!.options.autoClose).toBe(false);
  expect(second!.options.toastId).toBeGreaterThan(first!.options.toastId);

  // Calling onClose stands for the toast being closed on the screen. The second toast has the
  // newest entry, so the closed mark is expected at the front of the list, and its toastId among
  // the dismissed.
  second!.options.onClose();
  expect(store.getState().notifications.map(({ closed }) => closed)).toEqual([true, undefined]);
  expect(store.dismissed).toEqual([second!.options.toastId]);
});

test('notifications keep their order when the clock is set back', () => {
  const store = createTestStore();
  const now = vi.spyOn(Date, 'now');
  // Two equal times are followed by an earlier one. Ids taken straight from the clock would repeat
  // and then fall, while the test wants each id to be one above the last.
  for (const time of [5e12, 5e12, 4e12]) {
    now.mockReturnValue(time);
    store.dispatch(addEvent({ type: 'clear-storage' }));
  }
  now.mockRestore();
  // The newest entry comes first, so the names are read backwards: a was added first and c last.
  const [c, b, a] = store.getState().notifications.map(({ id }) => id);
  expect([b! - a!, c! - b!]).toEqual([1, 1]);
});

test('the log has no secrets, and of most actions the type only', () => {
  const store = createTestStore();
  // The same marker is used for each key in this test, so a single search through the whole log
  // finds any that slipped in.
  const account = createAccount({ metadata: { ...createAccount().metadata, aesKey: 'SECRET' } });
  store.dispatch({ type: 'device-connect', payload: createReport() });
  const device = store.getState().orvel.device!;
  const metadata = { status: 'enabled', key: 'SECRET', aesKey: 'SECRET', fileName: 'f' } as const;
  store.dispatch({ type: '@orvel/auth-device', payload: { ...device, metadata }, state: 'wallet@A:1' });
  // This type has no entry of its own in the log middleware, so its payload has to be dropped as a
  // whole, keys included.
  store.dispatch({ type: '@metadata/set-device-metadata', payload: { deviceState: 'wallet@A:1', metadata } });
  store.dispatch({ type: '@account/create', payload: account });
  store.dispatch({ type: '@account/update', payload: account });
  store.dispatch({
    type: '@account/update-selected-account',
    payload: { status: 'loaded', account } as never,
  });
  store.dispatch({ type: '@metadata/account-add', payload: account });

  expect(JSON.stringify(store.getState().log)).not.toContain('SECRET');
  expect(logged(store, '@account/create')[0]).toMatchObject({
    custom: false,
    action: { payload: { descriptor: 'xpub', metadata: { aesKey: '[redacted]' } } },
  });
  // The count covers descriptor, symbol, deviceState, index and path. Keeping one more field of
  // the account in the log makes this fail.
  const [selected] = logged(store, '@account/update-selected-account');
  expect(Object.keys((selected!.action as { payload: { account: object } }).payload.account)).toHaveLength(5);
  expect(logged(store, '@metadata/account-add')[0]!.action).toEqual({ type: '@metadata/account-add' });
  expect(logged(store, '@log/add')).toEqual([]);
});

test('a wallet takes its notifications along when it is forgotten', () => {
  const store = createTestStore();
  const { dispatch, getState } = store;
  dispatch({ type: 'device-connect', payload: createReport() });
  // Device A is remembered before B arrives. This matters below, where A leaves and comes back
  // without a new entry.
  dispatch(toggleRememberDevice(getState().orvel.device!));
  dispatch({ type: 'device-connect', payload: createReport({ id: 'B', path: '2' }) });
  // A is still the selected device when B connects, so the entry of B starts as not seen.
  expect(getState().notifications).toMatchObject([
    { type: 'device-connect', seen: false, device: { id: 'B' } },
    { type: 'device-connect', device: { id: 'A' } },
  ]);
  dispatch(forgetDevice(getState().devices.find(({ id }) => id === 'B')!));
  expect(getState().notifications).toMatchObject([{ device: { id: 'A' } }]);

  // The device is known: nothing to tell.
  dispatch({ type: 'device-disconnect', payload: createReport() });
  // A remembered device keeps its entry when it disconnects and gets no second one when it
  // connects again, so exactly one is left.
  dispatch({ type: 'device-connect', payload: createReport() });
  expect(types(store)).toEqual(['device-connect']);

  // Forgetting drops the entries even of a remembered wallet, unlike a disconnect.
  dispatch(forgetDevice(getState().devices.find(({ id }) => id === 'A')!));
  expect(types(store)).toEqual([]);
});

test('the log forgets a wallet with the application', () => {
  const { dispatch, getState } = createTestStore();
  // Takes a wallet through the actions whose log entries hold something of it: its state, its
  // descriptor or both. The id is used for the path and the descriptor as well, so each trace in
  // the log can be told apart by wallet.
  const open = (id: string) => {
    const deviceState = `${id}@${id}:1`;
    dispatch({ type: 'device-connect', payload: createReport({ id, path: id }) });
    const payload = getState().devices.find((device) => device.id === id)!;
    dispatch({ type: '@orvel/auth-device', payload, state: deviceState });
    const account = createAccount({ deviceState, descriptor: `xpub of ${id}` });
    dispatch({ type: '@account/create', payload: account });
    dispatch({ type: '@account/update', payload: account });
    dispatch({ type: '@transaction/add', account, transactions: [createTransaction()] });
    dispatch({ type: '@account/update-selected-account', payload: { status: 'loaded', account } as never });
    dispatch({ type: '@discovery/complete', payload: { deviceState } as never });
    return deviceState;
  };
  const [kept, forgotten] = [open('A'), open('B')];
  const getLog = () => JSON.stringify(getState().log);
  expect(getLog()).toContain(forgotten);
  dispatch(forgetDevice(getState().devices.find(({ state }) => state === forgotten)!));
  // This comes after the wallet was forgotten and still carries its state. Logged as it is, it
  // would bring the state back into the log, so the log middleware blanks it.
  dispatch({ type: 'device-disconnect', payload: createReport({ id: 'B', path: 'B', state: forgotten }) });
  // The pattern covers both traces of B, its descriptor and its state 'B@B:1'. The check for A
  // below shows that the log was not simply emptied.
  expect(getLog()).not.toMatch(/xpub of B|B@B/);
  expect(getLog()).toContain(kept);
});

test('a device that nobody has acquired is told of once', () => {
  const store = createTestStore();
  const connect: AppAction = {
    type: 'device-connect_unacquired',
    payload: { type: 'unacquired', path: '1', label: 'Unacquired device' },
  };
  store.dispatch(connect);
  // The second report removes the entry of the first, found by its path, before it adds its own.
  // One is left instead of two.
  store.dispatch(connect);
  expect(types(store)).toEqual(['device-connect_unacquired']);
  // Once the device at this path can be read, its ordinary entry takes the place of the unacquired
  // one.
  store.dispatch({ type: 'device-connect', payload: createReport() });
  expect(types(store)).toEqual(['device-connect']);
});

test('an account takes only its own transactions out of the list', () => {
  const store = createTestStore();
  const add = (descriptor: string, txid: string) =>
    store.dispatch(addEvent({ type: 'tx-received', descriptor, txid, formattedAmount: '1', symbol: 'btc' }));
  // Three payments under two descriptors: removing the account takes 'a' by its descriptor, and
  // removing the transaction takes 'b' by its txid. 'c' shares its descriptor with 'b' and has to
  // stay.
  add('xpub', 'a');
  add('other', 'b');
  add('other', 'c');
  store.dispatch(addEvent({ type: 'clear-storage' }));
  store.dispatch({ type: '@account/remove', payload: [createAccount()] });
  store.dispatch({
    type: '@transaction/remove',
    account: createAccount(),
    txs: [createTransaction({ txid: 'b' })],
  });
  expect(store.getState().notifications).toMatchObject([{ type: 'clear-storage' }, { txid: 'c' }]);
});

test('a device that takes its passphrase itself is left to it', () => {
  const store = createTestStore();
  // The capability alone is not enough: the first request below still opens the dialog. It takes
  // alwaysOnDevice as well before the request is answered without one.
  const report = createReport({
    features: { passphrase_protection: true, capabilities: ['Capability_PassphraseEntry'] },
  });
  store.dispatch({ type: 'device-connect', payload: report });
  const request: AppAction = { type: 'ui-request_passphrase', payload: { device: report } };
  store.dispatch(request);
  expect(store.getState().modal).toMatchObject({ windowType: 'ui-request_passphrase' });
  store.dispatch({ type: '@modal/close' });

  store.dispatch({
    type: '@orvel/update-passphrase-mode',
    payload: store.getState().orvel.device!,
    hidden: true,
    alwaysOnDevice: true,
  });
  store.dispatch(request);
  expect(store.getState().modal.context).toBe('@modal/context-none');
  // The list is compared as a whole, so it also shows that the first request, which opened the
  // dialog, sent no answer by itself.
  expect(store.calls).toEqual([
    {
      method: 'uiResponse',
      params: {
        type: 'ui-receive_passphrase',
        payload: { value: '', save: true, passphraseOnDevice: true },
      },
    },
  ]);
});

test.each(['backup-index', 'recovery-index'] as const)(
  '%s waits for its own device, and closing it goes on with another',
  async (route) => {
    const { dispatch, getState } = createTestStore();
    // A is the device the route is opened for, B is already there as a possible replacement, and C
    // connects while A is away.
    const [own, present, next] = ['A', 'B', 'C'].map((id) => createReport({ id, path: id }));
    dispatch({ type: 'device-connect', payload: own! });
    dispatch({ type: 'device-connect', payload: present! });
    // A remembered wallet stays in the list, as the one that was used last.
    dispatch(toggleRememberDevice(getState().orvel.device!));
    await dispatch(goto(route));
    dispatch({ type: 'device-disconnect', payload: own! });
    dispatch({ type: 'device-connect', payload: next! });
    // Neither B, which was present, nor C, which has just connected, may take the place of A while
    // the route is open.
    expect(getState().orvel.device).toBeUndefined();
    dispatch({ type: 'device-connect', payload: own! });
    expect(getState().orvel.device).toMatchObject({ id: 'A' });
    dispatch({ type: 'device-disconnect', payload: own! });
    await dispatch(closeModalApp());
    // A is remembered and still in the list, but without its device. Closing the route has to pick
    // one that is connected, here B or C.
    expect(getState().orvel.device).toMatchObject({ connected: true });
  },
);

test.each([false, true])(
  'a wallet whose device leaves from its bootloader is kept as it was, but only when it is remembered: %s',
  (isRemembered) => {
    const { dispatch, getState } = createTestStore();
    const report = createReport({ features: { needs_backup: true } });
    // A bootloader reports no id, so the device cannot be recognised by it. Firmware and label
    // differ from the first report too, to show later whether any of this was kept.
    const bootloader = createReport({
      id: null,
      mode: 'bootloader',
      firmware: 'unknown',
      label: 'My Brenik',
    });
    dispatch({ type: 'device-connect', payload: report });
    dispatch({ type: '@orvel/auth-device', payload: getState().orvel.device!, state: 'wallet@A:1' });
    dispatch({ type: '@account/create', payload: createAccount() });
    if (isRemembered) dispatch(toggleRememberDevice(getState().orvel.device!));
    // The wallet is noted before the bootloader reports, as the measure for what must be left
    // after the disconnect.
    const [opened] = getState().devices;
    // The core reports it more than once.
    for (const payload of [bootloader, bootloader]) dispatch({ type: 'device-changed', payload });
    // The id comes from the earlier report, although the bootloader sent null; mode and firmware
    // come from the bootloader.
    expect(getState().orvel.device).toMatchObject({ id: 'A', mode: 'bootloader', firmware: 'unknown' });

    dispatch({ type: 'device-disconnect', payload: bootloader });
    expect(getState().wallet.accounts).toHaveLength(isRemembered ? 1 : 0);
    // Only the connection fields may differ from the wallet noted above. A mode, firmware or label
    // left over from the bootloader would fail here, also after its second report.
    expect(getState().devices).toEqual(
      isRemembered ? [{ ...opened, connected: false, available: false, path: '' }] : [],
    );
  },
);

test('a hidden wallet stays selected while its device runs its bootloader', () => {
  const { dispatch, getState } = createTestStore();
  dispatch({ type: 'device-connect', payload: createReport({ features: { passphrase_protection: true } }) });
  // A second instance that does not use the empty passphrase is the hidden wallet here. It is
  // selected as soon as it is created.
  dispatch({
    type: '@orvel/create-device-instance',
    payload: { ...getState().orvel.device!, instance: 2, useEmptyPassphrase: false },
  });
  expect(getState().orvel.device).toMatchObject({ instance: 2 });
  // Without an id the report could also be matched with the first instance of the same device, and
  // the selection would jump to that one.
  dispatch({ type: 'device-changed', payload: createReport({ id: null, mode: 'bootloader' }) });
  expect(getState().orvel.device).toMatchObject({ instance: 2, mode: 'bootloader' });
});

test('a label that is being typed goes with its wallet', () => {
  const { dispatch, getState } = createTestStore();
  for (const id of ['A', 'B']) dispatch({ type: 'device-connect', payload: createReport({ id, path: id }) });
  dispatch(setEditing("m/84'/0'/0'"));
  // A connected first and is selected, so its leaving moves the selection to B. The editor was
  // opened for A and must be closed by then, since B may have an account with the same path.
  dispatch({ type: 'device-disconnect', payload: createReport({ path: 'A' }) });
  expect([getState().orvel.device?.id, getState().metadata.editing]).toEqual(['B', undefined]);
});

test('what the device asks is noted until its call ends', async () => {
  // The callback uses store and requests, which are declared by this statement and below it. That
  // works because it runs when getFeatures is called, after both have been set.
  const store = createTestStore({
    getFeatures: () => {
      const device = createReport();
      store.dispatch({ type: 'ui-request_pin', payload: { device, type: 'PinMatrixRequestType_Current' } });
      store.dispatch({ type: 'ui-button', payload: { device, code: 'ButtonRequest_Other' } });
      // The requests are read while the call is still running, because the list is emptied when it
      // ends.
      requests = store.getState().orvel.device!.buttonRequests;
      return success({});
    },
  });
  let requests: unknown;
  store.dispatch({ type: 'device-connect', payload: createReport() });
  // The thunk gets connect as part of its third argument, so the call goes through the same
  // wrapper as in the application. Waiting for it lets the end of the call be handled before the
  // list is read again.
  await store.dispatch((_dispatch, _getState, { connect }) => connect.getFeatures());
  expect(requests).toEqual([{ code: 'PinMatrixRequestType_Current' }, { code: 'ButtonRequest_Other' }]);
  expect(store.getState().orvel.device!.buttonRequests).toEqual([]);
});

test('the opener of a modal gets its answer', async () => {
  const store = createTestStore();
  const answer = store.dispatch(openDeferredModal({ type: 'metadata-provider' }));
  const { modal } = store.getState();
  // The check narrows the type, so that decision can be reached. With another modal nothing would
  // resolve the promise, and the wait below would run into the time limit of the test.
  if (modal.context === '@modal/context-user' && modal.payload.type === 'metadata-provider') {
    modal.payload.decision.resolve(true);
  }
  expect(await answer).toBe(true);
});

test('the balance history of an account is loaded when it is shown, and summed exactly', async () => {
  const day = (time: number, received: string, sent: string, sentToSelf: string) => ({
    time,
    txs: 1,
    received,
    sent,
    sentToSelf,
    rates: {},
  });
  const store = createTestStore({
    // Amounts are in units of 0.00000001, and what was sent to oneself is taken off both sides.
    // The first day gives 1000 - 300 = 700 received, 400 - 300 = 100 sent and a balance of 600, or
    // 0.000006. The second adds 500, which makes 1100, or 0.000011.
    blockchainGetAccountBalanceHistory: () =>
      success([day(1_600_000_000, '1000', '400', '300'), day(1_600_100_000, '500', '0', '0')]),
  });
  const select = {
    type: '@account/update-selected-account',
    payload: { status: 'loaded', account: createAccount() } as never,
  } as const;
  store.dispatch({ type: '@account/create', payload: createAccount() });
  store.dispatch(select);
  // The dispatch does not wait for the history, so the test polls until loading has ended.
  await expect.poll(() => store.getState().wallet.graph.isLoading).toBe(false);
  // Selecting the same account again must use the history that is there, so the number of calls
  // stays at one.
  store.dispatch(select);
  expect(store.calls.filter(({ method }) => method === 'blockchainGetAccountBalanceHistory')).toHaveLength(1);
  expect(store.getState().wallet.graph.data[0]!.data).toMatchObject([
    { received: '0.000007', sent: '0.000001', balance: '0.000006' },
    { received: '0.000005', sent: '0', balance: '0.000011' },
  ]);
});
