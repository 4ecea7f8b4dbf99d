/*
 * Provides the steps around a firmware update: plain actions that change its state, the restart
 * into the bootloader, and the way out. Leaving takes the device back, closes the application and
 * clears the state.
 */
import type { MethodResult, Response } from '@orvel/connect';
import type { FirmwareUpdateStatus } from '../../state/FirmwareState.ts';
import type { ActionOf } from '../AppAction.ts';
import { acquireDevice } from '../device/acquireDevice.ts';
import { addToast } from '../notifications/addNotification.ts';
import { closeModalApp } from '../router/closeModalApp.ts';
import type { Thunk } from '../Thunk.ts';

export const resetReducer = (): ActionOf<'@firmware/reset-reducer'> => ({ type: '@firmware/reset-reducer' });

export const setFirmwareStatus = (
  payload: FirmwareUpdateStatus,
): ActionOf<'@firmware/set-update-status'> => ({
  type: '@firmware/set-update-status',
  payload,
});

export const toggleHasSeed = (): ActionOf<'@firmware/toggle-has-seed'> => ({
  type: '@firmware/toggle-has-seed',
});

/**
 * Resolves to undefined without a selected device. A failure is shown as a toast and also
 * returned, so the caller must still check success.
 */
export const rebootToBootloader =
  (): Thunk<Promise<Response<MethodResult<'rebootToBootloader'>> | undefined>> =>
  async (dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    if (!device) return undefined;
    const response = await connect.rebootToBootloader({ device: { path: device.path } });
    if (!response.success) dispatch(addToast({ type: 'error', error: response.payload.error }));
    return response;
  };

/** Leaves the update, with the device in our hands again. */
export const closeFirmwareApp = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { device } = getState().orvel;
  // Not awaited, so a slow device doesn't keep the application open. The state is reset only after
  // closing, so the open page doesn't lose it.
  if (device?.connected && device.status !== 'available') void dispatch(acquireDevice(device));
  await dispatch(closeModalApp());
  dispatch(resetReducer());
};
