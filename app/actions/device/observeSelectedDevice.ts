import { DEVICE } from '@orvel/connect';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { isChanged } from '../../utils/isChanged.ts';
import type { Thunk } from '../Thunk.ts';

/** What may change the record of the selected device. */
const SELECTED_DEVICE_ACTIONS = new Set<string>([
  '@orvel/auth-device',
  '@orvel/auth-failed',
  '@orvel/select-device',
  '@orvel/receive-auth-confirm',
  '@orvel/update-passphrase-mode',
  '@orvel/add-button-request',
  '@orvel/remember-device',
  '@orvel/forget-device',
  '@orvel/set-process-mode',
  '@backup/done',
  '@metadata/set-device-metadata',
  '@metadata/wallet-loaded',
  ...Object.values(DEVICE),
]);

/** Keeps the copy of the selected device like its record in the list. */
export const observeSelectedDevice =
  (actionType: string): Thunk =>
  (dispatch, getState) => {
    if (!SELECTED_DEVICE_ACTIONS.has(actionType)) return;
    const { devices, orvel } = getState();
    const stored = orvel.device && findDeviceInstance(orvel.device, devices);
    if (stored && isChanged(orvel.device, stored)) {
      dispatch({ type: '@orvel/update-selected-device', payload: stored });
    }
  };
