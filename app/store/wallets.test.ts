/*
 * Plays the life of passphrase wallets through a test store: reports of a device being plugged in,
 * changed and unplugged are dispatched, wallets are opened, remembered and forgotten in between,
 * and the device list and the selected device are compared with what should be left. The device's
 * answers are stubbed, so a wallet is known by the passphrase it was opened with. Every test
 * builds its own store, and nothing passes from one to the next. New instances and switches are
 * awaited, so that the step after them finds the selection in place.
 */
import { expect, test } from 'vitest';
import { authorizeDevice } from '../actions/device/authorizeDevice.ts';
import { createDeviceInstance } from '../actions/device/createDeviceInstance.ts';
import { forgetDevice, toggleRememberDevice, updatePassphraseMode } from '../actions/device/deviceActions.ts';
import { selectDevice } from '../actions/device/selectDevice.ts';
import { switchDuplicatedDevice } from '../actions/device/switchDuplicatedDevice.ts';
import { onPassphraseSubmit } from '../actions/modal/modalActions.ts';
import { createTestStore, success } from '../testing/createTestStore.ts';
import { createDevice, createReport } from '../testing/records.ts';
import { getDeviceStatus } from '../utils/device/getDeviceStatus.ts';
import { sortByTimestamp } from '../utils/device/sortDevices.ts';

/**
 * The same device with its passphrases on and off. The second report has another path, so a
 * remembered wallet can't be found again by its path alone.
 */
const withPassphrase = createReport({ features: { passphrase_protection: true } });
const withoutPassphrase = createReport({ path: '2' });

/** A device that opens a wallet for each passphrase. */
const createWallets = () => {
  // Shared by open, which sets it, and the stubbed getDeviceState, which reads it at the moment of
  // the call.
  let passphrase = '';
  const store = createTestStore({
    // After open('secret') on instance 1 this gives "wallet-secret@A:1". Without an instance the
    // number is 0. The same text gives the same part before the "@", which is what makes two
    // wallets equal here.
    getDeviceState: ({ device }) => success({ state: `wallet-${passphrase}@A:${device.instance ?? 0}` }),
    applySettings: () => success({ message: 'Settings applied' }),
  });
  // The text has to be set before authorizeDevice runs, as the device's state is made from it.
  // Resolves to true when the wallet was opened and to false when it was open already.
  const open = async (text: string) => {
    passphrase = text;
    store.dispatch(onPassphraseSubmit(text, false));
    return store.dispatch(authorizeDevice());
  };
  // Cuts the state at the "@", so "wallet-secret@A:1" shows as "wallet-secret" whatever its
  // instance. A device without an open wallet has no state, and its wallet is undefined.
  const summary = () =>
    store.getState().devices.map((device) => ({
      wallet: device.state?.split('@')[0],
      number: device.walletNumber,
      status: getDeviceStatus(device),
      remember: device.remember,
    }));
  // Reads the store anew at each call, because a device kept from before an action may be out of
  // date.
  const selected = () => store.getState().orvel.device;
  return { ...store, open, summary, selected };
};

// Only the second of two open wallets is remembered, so it alone outlives the unplugging. The
// standard wallet has no number; the first hidden one gets 1.
test('a hidden wallet is remembered over a reconnect without passphrases, and then forgotten', async () => {
  const { dispatch, getState, open, summary, selected } = createWallets();

  dispatch({ type: 'device-connect', payload: withPassphrase });
  expect(selected()).toMatchObject({ instance: 1, useEmptyPassphrase: false });
  expect(await open('')).toBe(true);
  await dispatch(createDeviceInstance(selected()!));
  expect(await open('secret')).toBe(true);
  dispatch(toggleRememberDevice(selected()!));
  expect(summary()).toEqual([
    { wallet: 'wallet-', number: undefined, status: 'connected', remember: false },
    { wallet: 'wallet-secret', number: 1, status: 'connected', remember: true },
  ]);
  // The selected device is the very object in the list, not a copy that could drift from it.
  expect(selected()).toBe(getState().devices[1]);

  dispatch({ type: 'device-disconnect', payload: withPassphrase });
  expect(summary()).toEqual([{ wallet: 'wallet-secret', number: 1, status: 'disconnected', remember: true }]);
  // A remembered wallet stays selected while its device is away, but its path is emptied.
  expect(selected()).toMatchObject({ walletNumber: 1, connected: false, path: '' });

  // Without passphrases the device opens its standard wallet only.
  dispatch({ type: 'device-connect', payload: withoutPassphrase });
  expect(summary()).toEqual([
    { wallet: 'wallet-secret', number: 1, status: 'unavailable', remember: true },
    { wallet: undefined, number: undefined, status: 'connected', remember: false },
  ]);
  // The hidden wallet keeps the selection and gets the new path, although it can't be used and a
  // usable entry stands next to it.
  expect(selected()).toMatchObject({ walletNumber: 1, path: '2' });

  dispatch(forgetDevice(selected()!));
  // Forgetting it moves the selection to the entry that has no wallet yet, ready for the standard
  // one.
  expect(selected()).toMatchObject({ state: undefined, available: true, useEmptyPassphrase: true });
  expect(await open('')).toBe(true);
  dispatch({ type: 'device-changed', payload: withoutPassphrase });
  expect(summary()).toEqual([{ wallet: 'wallet-', number: undefined, status: 'connected', remember: false }]);

  // Nothing is remembered any more, so unplugging empties the list and the selection with it.
  dispatch({ type: 'device-disconnect', payload: withoutPassphrase });
  expect(getState().devices).toEqual([]);
  expect(selected()).toBeUndefined();
});

// Forgetting the last entry must not lose a device that is still plugged in: one entry without a
// wallet remains, and the standard wallet opens in it.
test('the last wallet of a device whose passphrases are off can be used again once it is forgotten', async () => {
  const { dispatch, getState, open, summary, selected } = createWallets();
  dispatch({ type: 'device-connect', payload: withPassphrase });
  await open('secret');
  dispatch(toggleRememberDevice(selected()!));
  dispatch({ type: 'device-disconnect', payload: withPassphrase });
  dispatch({ type: 'device-connect', payload: withoutPassphrase });
  // The later entry goes first, so that index 0 still means the hidden wallet in the next step.
  dispatch(forgetDevice(getState().devices[1]!));
  dispatch(forgetDevice(getState().devices[0]!));

  expect(summary()).toEqual([{ wallet: undefined, number: undefined, status: 'connected', remember: false }]);
  await open('');
  dispatch({ type: 'device-changed', payload: withoutPassphrase });
  expect(summary()).toMatchObject([{ wallet: 'wallet-', status: 'connected' }]);
});

// Unlike a hidden wallet, the standard one stays "connected" rather than "unavailable", both when
// passphrases go off while plugged in and after a reconnect.
test('the standard wallet stays in reach when its device takes no passphrases any more', async () => {
  const { dispatch, open, summary, selected } = createWallets();
  const standard = { wallet: 'wallet-', number: undefined, status: 'connected', remember: true };
  dispatch({ type: 'device-connect', payload: withPassphrase });
  await open('');
  dispatch(toggleRememberDevice(selected()!));
  // The path is set back to '1', so this is a change to the device that is plugged in and not a
  // new one at path '2'.
  dispatch({ type: 'device-changed', payload: { ...withoutPassphrase, path: '1' } });
  expect(summary()).toEqual([standard]);
  dispatch({ type: 'device-disconnect', payload: withPassphrase });
  dispatch({ type: 'device-connect', payload: withoutPassphrase });
  expect(summary()).toEqual([standard]);
});

// The report leaves passphrase_protection null, so it can't tell which wallet will open. The
// stubbed state is the same in both runs; only the request for a passphrase makes the difference.
test('of a locked device, which wallet was opened shows in whether it asked for a passphrase', async () => {
  const locked = createReport({ features: { unlocked: false, passphrase_protection: null } });
  const open = async (asks: boolean) => {
    const { dispatch, selected } = createWallets();
    dispatch({ type: 'device-connect', payload: locked });
    // Not awaited yet: the request has to arrive while the device is still being authorized.
    const opening = dispatch(authorizeDevice());
    if (asks) dispatch({ type: 'ui-request_passphrase_on_device', payload: { device: locked } });
    expect(await opening).toBe(true);
    return selected();
  };
  expect(await open(false)).toMatchObject({ useEmptyPassphrase: true });
  expect(await open(true)).toMatchObject({ useEmptyPassphrase: false, walletNumber: 1 });
});

// If the entries were removed one at a time with a new selection after each, wallet "b" would be
// selected for a moment. The log must show a single further selection, the one that leaves nothing
// selected.
test('unplugging a device with several open wallets selects none of them on the way', async () => {
  const { dispatch, getState, open, selected } = createWallets();
  const countSelections = () =>
    getState().log.entries.filter(({ action }) => action.type === '@orvel/select-device').length;
  dispatch({ type: 'device-connect', payload: withPassphrase });
  await open('a');
  await dispatch(createDeviceInstance(selected()!));
  await open('b');
  // Awaited, so that this selection is logged before the count is taken.
  await dispatch(selectDevice(getState().devices[0]));
  const before = countSelections();
  dispatch({ type: 'device-disconnect', payload: withPassphrase });
  expect(getState().devices).toEqual([]);
  expect(selected()).toBeUndefined();
  expect(countSelections()).toBe(before + 1);
});

test('of two devices in their bootloader, which have no ids, the chosen one stays selected', async () => {
  const { dispatch, selected } = createWallets();
  const bootloader = (path: string) => createReport({ id: null, path, mode: 'bootloader' });
  dispatch({ type: 'device-connect', payload: bootloader('1') });
  dispatch({ type: 'device-connect', payload: bootloader('2') });
  // A newly made report, not the store's own device. With both ids null and the mode equal, the
  // path is what tells the two apart.
  await dispatch(selectDevice(bootloader('2')));
  expect(selected()).toMatchObject({ path: '2' });
});

// The second instance stays in the list without a state until the user decides, and the modal
// names the wallet that it repeats.
test('a wallet that is open already is not opened twice', async () => {
  const { dispatch, getState, open, selected } = createWallets();
  dispatch({ type: 'device-connect', payload: withPassphrase });
  await open('secret');
  const first = getState().devices[0]!;
  await dispatch(createDeviceInstance(selected()!));
  expect(await open('secret')).toBe(false);
  expect(getState().modal).toMatchObject({
    context: '@modal/context-user',
    payload: { type: 'passphrase-duplicate', duplicate: { state: first.state } },
  });
  expect(selected()!.state).toBeUndefined();

  // Settles the duplicate: the spare instance goes, the first wallet is selected and the modal
  // closes.
  await dispatch(switchDuplicatedDevice(selected()!, first));
  expect(getState().modal.context).toBe('@modal/context-none');
  expect(getState().devices).toEqual([selected()]);
  expect(selected()!.state).toBe(first.state);
});

// The first wallet is authorized without open, so the passphrase is still the initial empty one.
// Opening the second gives the same wallet and fails, after which the first counts as the standard
// wallet and the second doesn't.
test('a hidden wallet whose passphrase was left empty on the device is the standard one', async () => {
  const { dispatch, getState, open, selected } = createWallets();
  dispatch({ type: 'device-connect', payload: withPassphrase });
  dispatch(updatePassphraseMode(selected()!, true, true));
  await dispatch(authorizeDevice());
  await dispatch(createDeviceInstance(selected()!, true));
  expect(await open('')).toBe(false);
  expect(getState().devices.map((device) => device.useEmptyPassphrase)).toEqual([true, false]);
});

// The state is read right after the dispatch, so the other device must be selected before the
// disconnect returns. Selecting without a device clears the selection.
test('a second device takes over when the selected one is unplugged', () => {
  const { dispatch, selected } = createWallets();
  dispatch({ type: 'device-connect', payload: withPassphrase });
  dispatch({ type: 'device-connect', payload: createReport({ id: 'B', path: '2', label: 'Other' }) });
  expect(selected()).toMatchObject({ id: 'A' });
  dispatch({ type: 'device-disconnect', payload: withPassphrase });
  expect(selected()).toMatchObject({ id: 'B' });
  dispatch(selectDevice());
  expect(selected()).toBeUndefined();
});

// Device B carries a time one day ahead (86,400,000 ms). Had A merely been stamped with the
// present time, B would still sort first, though A was selected after it.
test('the wallet that was used last stays it, although the clock was ahead before', async () => {
  const { dispatch, getState } = createTestStore();
  const before = createDevice({ id: 'B', path: '2', ts: Date.now() + 86_400_000 });
  dispatch({ type: '@storage/loaded', payload: { ...getState(), devices: [before] } });
  dispatch({ type: 'device-connect', payload: createReport() });
  await dispatch(selectDevice(before));
  await dispatch(selectDevice(getState().devices.find(({ id }) => id === 'A')));
  // Sorts a copy, so the store's own array can't be reordered.
  expect(sortByTimestamp([...getState().devices]).map(({ id }) => id)).toEqual(['A', 'B']);
});
