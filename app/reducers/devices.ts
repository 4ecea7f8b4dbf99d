/*
 * Keeps the list of wallet records and passes the larger changes on to the functions under
 * devices/. Reports from the device itself go to connectDevice, changeDevice and disconnectDevice,
 * which may touch several records at once. Actions of the application mostly concern one wallet:
 * `changeWallet` looks it up by a copy of its record, `changeByState` by its authorised state, and
 * both end in `changeAt`. Handlers return new arrays and records and never write to the old ones.
 */
import type { AppDevice } from '../state/AppDevice.ts';
import { findDeviceIndex } from '../utils/device/findDeviceIndex.ts';
import { getNextTimestamp } from '../utils/device/sortDevices.ts';
import { createReducer } from './createReducer.ts';
import { changeDevice } from './devices/changeDevice.ts';
import { choosePassphrase } from './devices/choosePassphrase.ts';
import { connectDevice } from './devices/connectDevice.ts';
import { disconnectDevice } from './devices/disconnectDevice.ts';
import { forgetDevice } from './devices/forgetDevice.ts';

type Change = (device: AppDevice, devices: AppDevice[]) => AppDevice;

/**
 * A wallet that isn't found gives back the same array, so nothing counts as changed. The check is
 * needed because `with` counts negative indexes from the end: -1 would change the last record.
 */
const changeAt = (devices: AppDevice[], index: number, change: Change) =>
  index < 0 ? devices : devices.with(index, change(devices[index]!, devices));

/** Changes the record of the wallet that a copy was made of. */
const changeWallet = (devices: AppDevice[], device: AppDevice | undefined, change: Change) =>
  changeAt(devices, device?.features ? findDeviceIndex(devices, device) : -1, change);

/**
 * Without a state there must be no search: undefined would equal the missing state of the first
 * wallet that isn't authorised yet, and that one would be changed.
 */
const changeByState = (devices: AppDevice[], deviceState: string | undefined, change: Change) =>
  changeAt(devices, deviceState ? devices.findIndex(({ state }) => state === deviceState) : -1, change);

/** Every connected device, and every remembered one. */
export const devices = createReducer<AppDevice[]>([], {
  '@storage/loaded': (_, { payload }) => payload.devices,
  'device-connect': (state, { payload }) => connectDevice(state, payload),
  'device-connect_unacquired': (state, { payload }) => connectDevice(state, payload),
  'device-changed': (state, { payload }) => changeDevice(state, payload),
  'device-disconnect': (state, { payload }) => disconnectDevice(state, payload),
  '@orvel/select-device': (state, { payload }) =>
    changeWallet(state, payload, (device) => ({ ...device, ts: getNextTimestamp(state) })),
  '@orvel/update-passphrase-mode': (state, { payload, hidden, alwaysOnDevice = false }) =>
    changeWallet(state, payload, (device) => choosePassphrase(state, device, hidden, alwaysOnDevice)),
  '@orvel/auth-device': (state, { payload, state: deviceState }) =>
    changeWallet(state, payload, ({ authFailed: _, ...device }) => ({ ...device, state: deviceState })),
  '@orvel/auth-failed': (state, { payload }) =>
    changeWallet(state, payload, (device) => ({ ...device, authFailed: true })),
  '@orvel/receive-auth-confirm': (state, { payload, success }) =>
    changeWallet(state, payload, (device) => ({ ...device, authConfirm: !success, available: success })),
  '@orvel/create-device-instance': (state, { payload }) => {
    // A device that couldn't be read has no features, and so no wallets to add to.
    if (!payload.features) return state;
    // The new record starts as a copy of an existing wallet, so what belongs to that wallet alone
    // is taken out. With the old `state` it would pass for authorised, and with the old
    // `walletNumber` choosePassphrase would keep that number instead of giving the next free one.
    const { state: _, walletNumber: __, authFailed: ___, forceRemember: ____, ...device } = payload;
    return [
      ...state,
      {
        ...device,
        passphraseOnDevice: false,
        remember: false,
        authConfirm: false,
        ts: getNextTimestamp(state),
        buttonRequests: [],
        metadata: { status: 'disabled' },
      },
    ];
  },
  '@orvel/remember-device': (state, { payload, remember, forceRemember }) =>
    changeWallet(state, payload, ({ forceRemember: _, ...device }) => ({
      ...device,
      remember,
      ...(forceRemember && { forceRemember: true }),
    })),
  '@orvel/forget-device': (state, { payload }) => forgetDevice(state, payload),
  // A device that has locked itself since wouldn't tell.
  '@backup/done': (state, { payload: { id } }) =>
    state.map((device) =>
      id && device.id === id && device.features
        ? { ...device, features: { ...device.features, needs_backup: false, unfinished_backup: false } }
        : device,
    ),
  '@orvel/add-button-request': (state, { device: asked, payload }) =>
    changeWallet(state, asked, (device) => ({
      ...device,
      buttonRequests: payload ? [...device.buttonRequests, payload] : [],
    })),
  '@metadata/set-device-metadata': (state, { payload: { deviceState, metadata } }) =>
    changeByState(state, deviceState, (device) => ({ ...device, metadata })),
  '@metadata/wallet-loaded': (state, { payload: { deviceState, walletLabel } }) =>
    changeByState(state, deviceState, (device) =>
      device.metadata.status === 'enabled'
        ? { ...device, metadata: { ...device.metadata, walletLabel } }
        : device,
    ),
  '@orvel/set-process-mode': (state, { device: asked, payload }) =>
    changeByState(state, asked.state, (device) => ({ ...device, processMode: payload })),
});
