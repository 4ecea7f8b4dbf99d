/*
 * Creates a seed on the selected device with defaults that a caller may override, then brings the
 * wallet's passphrase mode up to date or shows the error. Without a selected device it returns
 * undefined and calls nothing.
 */
import type { MethodParams, MethodResult, Response } from '@orvel/connect';
import { DEFAULT_DEVICE_LABEL, DEFAULT_PASSPHRASE_PROTECTION } from '../../tables/RENDERER_CONSTANTS.ts';
import { isMajorVersionOne } from '../../utils/device/deviceTraits.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { updatePassphraseMode } from './deviceActions.ts';

/** Has the selected device make a new seed. Its backup comes later. */
export const resetDevice =
  (
    options: MethodParams<'resetDevice'> = {},
  ): Thunk<Promise<Response<MethodResult<'resetDevice'>> | undefined>> =>
  async (dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    if (!device) return undefined;
    // The options are spread last, so they win: a strength of 256 from the caller replaces the 128
    // of a newer model.
    const response = await connect.resetDevice({
      device: { path: device.path },
      strength: isMajorVersionOne(device.features) ? 256 : 128,
      label: DEFAULT_DEVICE_LABEL,
      skip_backup: true,
      passphrase_protection: DEFAULT_PASSPHRASE_PROTECTION,
      ...options,
    });
    if (response.success) await dispatch(updatePassphraseMode(device, true));
    else dispatch(addToast({ type: 'error', error: response.payload.error }));
    return response;
  };
