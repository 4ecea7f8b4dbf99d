/*
 * Sends settings to the selected device, shows the outcome as a toast and returns the response, so
 * that a caller can tell a refusal, where `success` is false, from having no device at all.
 */
import type { MethodParams, MethodResult, Response } from '@orvel/connect';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { showFailure } from './walletCalls.ts';

/** Changes settings of the selected device. Without one there is no response. */
export const applySettings =
  (
    settings: MethodParams<'applySettings'>,
  ): Thunk<Promise<Response<MethodResult<'applySettings'>> | undefined>> =>
  async (dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    if (!device) return undefined;
    // The settings are spread last, so a `device` among them would replace this one.
    const response = await connect.applySettings({ device: { path: device.path }, ...settings });
    if (response.success) dispatch(addToast({ type: 'settings-applied' }));
    else dispatch(showFailure(response.payload.error));
    return response;
  };
