/*
 * Builds the actions that change the record of one wallet. Each carries the whole record as its
 * payload, and nothing here touches the state or the device.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import type { ActionOf } from '../AppAction.ts';

/** Remembers a wallet that isn't, and the other way round; forced, it is remembered for this run only. */
export const toggleRememberDevice = (
  device: AppDevice,
  forceRemember?: boolean,
): ActionOf<'@orvel/remember-device'> => ({
  type: '@orvel/remember-device',
  payload: device,
  remember: !device.remember || !!forceRemember,
  forceRemember: device.remember ? undefined : forceRemember,
});

export const forgetDevice = (device: AppDevice): ActionOf<'@orvel/forget-device'> => ({
  type: '@orvel/forget-device',
  payload: device,
});

/**
 * `authorizeDevice` passes false for the standard wallet and true for a hidden one.
 */
export const updatePassphraseMode = (
  device: AppDevice,
  hidden: boolean,
  alwaysOnDevice?: boolean,
): ActionOf<'@orvel/update-passphrase-mode'> => ({
  type: '@orvel/update-passphrase-mode',
  payload: device,
  hidden,
  alwaysOnDevice,
});

/**
 * `authConfirm` reports false for a different wallet state, but not when the request was
 * interrupted or the user chose another wallet.
 */
export const receiveAuthConfirm = (
  device: AppDevice,
  success: boolean,
): ActionOf<'@orvel/receive-auth-confirm'> => ({
  type: '@orvel/receive-auth-confirm',
  payload: device,
  success,
});
