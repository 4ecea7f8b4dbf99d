/*
 * Tests how wallets are opened, confirmed, added and taken, with a test store that answers each
 * connect method from prepared results. `openWallet` does the shared part: it connects a device,
 * authorizes it and asks for the passphrase again. The store's `calls` tell what the device was
 * asked, and its `toasts` what the user was told.
 */
import { expect, test } from 'vitest';
import { createTestStore, failure, success } from '../../testing/createTestStore.ts';
import { createReport } from '../../testing/records.ts';
import { acquireDevice } from './acquireDevice.ts';
import { authConfirm } from './authConfirm.ts';
import { authorizeDevice } from './authorizeDevice.ts';
import { createDeviceInstance } from './createDeviceInstance.ts';

const withPassphrase = createReport({ features: { passphrase_protection: true } });

/** A hidden wallet that is open, on a device that next answers as given. */
const openWallet = async (answer: ReturnType<typeof success> | ReturnType<typeof failure>) => {
  // `authorizeDevice` takes the first answer and `authConfirm` the second, so the order matters. A
  // third request would get undefined.
  const answers = [success({ state: 'a@A:1' }), answer];
  const store = createTestStore({ getDeviceState: () => answers.shift()! });
  store.dispatch({ type: 'device-connect', payload: withPassphrase });
  await store.dispatch(authorizeDevice());
  await store.dispatch(authConfirm());
  return { ...store, device: store.getState().orvel.device! };
};

test('the same passphrase again confirms a wallet', async () => {
  const { device, toasts } = await openWallet(success({ state: 'a@A:1' }));
  expect(device).toMatchObject({ state: 'a@A:1', authConfirm: false, available: true });
  expect(toasts).toEqual([]);
});

// Both cases end in `receiveAuthConfirm(device, false)`: the wallet keeps its state but isn't
// available. Another passphrase is a successful response with a different state, 'b@A:1' against
// 'a@A:1', so its toast carries no error text.
test.each([
  ['another passphrase', success({ state: 'b@A:1' }), undefined],
  ['no passphrase', failure('Cancelled'), 'Cancelled'],
])('%s leaves a wallet unconfirmed', async (_, answer, error) => {
  const { device, toasts } = await openWallet(answer);
  expect(device).toMatchObject({ state: 'a@A:1', authConfirm: true, available: false });
  expect(toasts).toMatchObject([{ entry: { type: 'auth-confirm-error', error } }]);
});

test('who wants another wallet in place of the empty one gets it', async () => {
  const { device, getState } = await openWallet(failure('auth-confirm-cancel'));
  // The new instance gets its number while the empty wallet is still listed, hence 2. The empty
  // one is forgotten afterwards, which leaves a single record.
  expect(device).toMatchObject({ instance: 2, connected: true });
  expect(device.state).toBeUndefined();
  expect(getState().devices).toHaveLength(1);
});

test('a device that refuses says why, and is asked for nothing while its firmware is too old', async () => {
  const store = createTestStore({ getDeviceState: () => failure('PIN invalid') });
  store.dispatch({ type: 'device-connect', payload: createReport() });
  expect(await store.dispatch(authorizeDevice())).toBe(false);
  expect(store.getState().orvel.device).toMatchObject({ authFailed: true });
  expect(store.toasts).toMatchObject([{ entry: { type: 'auth-failed', error: 'PIN invalid' } }]);

  store.dispatch({ type: 'device-changed', payload: createReport({ firmware: 'required' }) });
  await store.dispatch(authorizeDevice());
  // The one call is the refused request from before. With the required firmware update
  // `canOpenWallets` turns the device away before anything is sent.
  expect(store.calls).toHaveLength(1);
});

test('another wallet turns passphrases on, or says why it can not', async () => {
  const answers = [failure('Cancelled'), success({ message: 'Settings applied' })];
  const store = createTestStore({
    applySettings: () => {
      const answer = answers.shift()!;
      // The device tells of its new settings before it answers.
      if (answer.success) store.dispatch({ type: 'device-changed', payload: withPassphrase });
      return answer;
    },
    getFeatures: () => failure('Device was used elsewhere'),
  });
  store.dispatch({ type: 'device-connect', payload: createReport() });
  const device = store.getState().orvel.device!;
  await store.dispatch(createDeviceInstance(device));
  // The refused setting stops `createDeviceInstance` before it adds a record.
  expect(store.getState().devices).toHaveLength(1);
  await store.dispatch(createDeviceInstance(device));
  expect(store.getState().orvel.device).toMatchObject({
    instance: 1,
    useEmptyPassphrase: false,
    features: { passphrase_protection: true },
  });
  await store.dispatch(acquireDevice());
  // One toast for each attempt, in order: the refused setting, the accepted one, and the failed
  // `getFeatures` of `acquireDevice`.
  expect(store.toasts.map(({ entry }) => entry.type)).toEqual(['error', 'settings-applied', 'acquire-error']);
});

test('a double click takes a device once', async () => {
  const store = createTestStore({ getFeatures: () => success({}) });
  store.dispatch({ type: 'device-connect', payload: createReport({ status: 'occupied' }) });
  // Both start before an answer is there, so the second finds the path pending and returns. The
  // path is released when the first call settles, which is why the later attempt reaches the
  // device again.
  await Promise.all([store.dispatch(acquireDevice()), store.dispatch(acquireDevice())]);
  expect(store.calls).toHaveLength(1);
  await store.dispatch(acquireDevice());
  expect(store.calls).toHaveLength(2);
});
