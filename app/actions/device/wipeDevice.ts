import type { AppDevice } from '../../state/AppDevice.ts';
import { getDeviceInstances } from '../../utils/device/getDeviceInstances.ts';
import { isWebUsb } from '../../utils/device/isWebUsb.ts';
import { openModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { forgetDevice } from './deviceActions.ts';
import { showFailure } from './walletCalls.ts';

/** The device has refused, or was never asked. */
const isIntact = (code = '') => /^(Failure|Method)_/.test(code);

/** The device may have done what its lost answer was to tell: it has another id then. */
const isAnotherNow =
  ({ id, path }: AppDevice, code?: string): Thunk<Promise<boolean>> =>
  async (_dispatch, _getState, { connect }) => {
    if (isIntact(code)) return false;
    const response = await connect.getFeatures({ device: { path } });
    return response.success && !response.payload.initialized && response.payload.device_id !== id;
  };

/** Erases the selected device and forgets its wallets. */
export const wipeDevice =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const { device, transport } = getState().orvel;
    if (!device) return;
    const wallets = getDeviceInstances(device, getState().devices);

    const response = await connect.wipeDevice({ device: { path: device.path } });
    if (!response.success && !(await dispatch(isAnotherNow(device, response.payload.code)))) {
      dispatch(showFailure(response.payload.error));
      // It may come back erased, from its cable or from another program.
      if (!isIntact(response.payload.code))
        dispatch({ type: '@orvel/remember-previous-device', payload: device });
      return;
    }

    // It has a new id now. The path finds it, whichever device is selected by then.
    const wiped = getState().devices.filter(({ path }) => path === device.path);
    for (const wallet of [...wallets, ...wiped]) await dispatch(forgetDevice(wallet));
    dispatch(addToast({ type: 'device-wiped' }));
    if (isWebUsb(transport)) await dispatch(openModal({ type: 'disconnect-device' }));
  };
