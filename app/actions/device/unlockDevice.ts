import type { AppDevice } from '../../state/AppDevice.ts';
import { getNewInstanceNumber } from '../../utils/device/getNewInstanceNumber.ts';
import type { Thunk } from '../Thunk.ts';
import { showFailure } from './walletCalls.ts';

/** Has a locked device ask for its PIN, so that it tells all of itself. Gives whether it is open now. */
export const unlockDevice =
  (device: AppDevice): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    const { path } = device;
    // The standard wallet asks for nothing but the PIN. Under a number of its own it disturbs no open wallet.
    const instance = getNewInstanceNumber(getState().devices, device);
    const response = await connect.getDeviceState({
      device: { path, instance, state: undefined },
      useEmptyPassphrase: true,
    });
    if (!response.success) dispatch(showFailure(response.payload.error));
    return response.success;
  };
