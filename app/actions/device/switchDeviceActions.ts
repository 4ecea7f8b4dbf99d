/*
 * Leads out of the list of wallets after the user picks one, adds one or opens a device's
 * settings. The first two end in the same step, which moves the page underneath if need be and
 * then closes the list.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import { isSameDevice } from '../../utils/device/isSameDevice.ts';
import { closeModalApp, getBackgroundRoute } from '../router/closeModalApp.ts';
import { goto } from '../router/goto.ts';
import type { Thunk } from '../Thunk.ts';
import { createDeviceInstance } from './createDeviceInstance.ts';
import { selectDevice } from './selectDevice.ts';

/** Closes the list of wallets onto a page that every wallet has. */
const leave = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  // A device that has to be set up has opened its own application.
  if (getState().router.app !== 'switch-device') return;
  const route = dispatch(getBackgroundRoute());
  // With no background route this leads to orvel-index too. A dashboard stays, and a wallet page
  // other than wallet-index is swapped for wallet-index.
  if (route?.app !== 'wallet' && route?.app !== 'dashboard') await dispatch(goto('orvel-index'));
  else if (route.app === 'wallet' && route.name !== 'wallet-index') await dispatch(goto('wallet-index'));
  await dispatch(closeModalApp(false));
};

export const selectAndClose =
  (device: AppDevice): Thunk<Promise<void>> =>
  async (dispatch) => {
    await dispatch(selectDevice(device));
    await dispatch(leave());
  };

export const addWalletAndClose =
  (device: AppDevice): Thunk<Promise<void>> =>
  async (dispatch) => {
    // If no wallet was added, the list stays open.
    if (await dispatch(createDeviceInstance(device))) await dispatch(leave());
  };

export const openDeviceSettings =
  (device: AppDevice): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(goto('settings-device'));
    // Compared after the page change, against the selection of that moment.
    if (!isSameDevice(getState().orvel.device, device)) await dispatch(selectDevice(device));
  };
