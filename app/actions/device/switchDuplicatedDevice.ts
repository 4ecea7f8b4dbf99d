import type { AppDevice } from '../../state/AppDevice.ts';
import { onCancel } from '../modal/modalActions.ts';
import type { Thunk } from '../Thunk.ts';
import { forgetDevice } from './deviceActions.ts';
import { selectDevice } from './selectDevice.ts';

/** Goes to the record of a wallet that was open already, and drops the new one. */
export const switchDuplicatedDevice =
  (device: AppDevice, duplicate: AppDevice): Thunk<Promise<void>> =>
  async (dispatch, _getState, { connect }) => {
    await dispatch(onCancel());
    // Ends the session of the wallet that isn't wanted.
    const { path, instance, state } = device;
    await connect.getFeatures({ device: { path, instance, state }, keepSession: false });
    await dispatch(selectDevice(duplicate));
    await dispatch(forgetDevice(device));
  };
