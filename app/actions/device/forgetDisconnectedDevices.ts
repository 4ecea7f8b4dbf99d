import type { DeviceReport } from '../../reducers/devices.ts';
import type { Thunk } from '../../store/types.ts';
import { forgetDevice } from './deviceActions.ts';

/** Forgets the wallets of an unplugged device that the user doesn't keep, with all that belongs to them. */
export const forgetDisconnectedDevices =
  (device: DeviceReport): Thunk =>
  (dispatch, getState) => {
    const forgotten = getState().devices.filter(
      ({ features, remember, id }) => features && !remember && id === device.id,
    );
    for (const wallet of forgotten) dispatch(forgetDevice(wallet));
  };
