import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { createDeviceInstance } from './createDeviceInstance.ts';
import { forgetDevice, receiveAuthConfirm } from './deviceActions.ts';
import { INTERRUPTED } from './walletCalls.ts';

/** Asks for the passphrase of an empty hidden wallet again, as a typing error opens an empty wallet too. */
export const authConfirm =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    if (!device) return;
    const { path, instance, state: deviceState } = device;
    const response = await connect.getDeviceState({
      device: { path, instance, state: undefined },
      keepSession: false,
    });
    if (response.success && response.payload.state === deviceState) {
      await dispatch(receiveAuthConfirm(device, true));
      return;
    }
    const error = response.success ? undefined : response.payload.error;
    if (error === 'auth-confirm-cancel') {
      // The user wants another wallet.
      await dispatch(createDeviceInstance(device));
      await dispatch(forgetDevice(device));
      return;
    }
    if (error === INTERRUPTED) {
      // Nobody has answered: the discovery asks again.
      if (deviceState && !device.authConfirm)
        dispatch({ type: '@discovery/update', payload: { deviceState, status: DiscoveryStatus.STOPPED } });
      return;
    }
    dispatch(addToast({ type: 'auth-confirm-error', error }));
    await dispatch(receiveAuthConfirm(device, false));
  };
