import type { AppDevice } from '../../state/AppDevice.ts';
import { getDeviceInstances } from '../../utils/device/getDeviceInstances.ts';
import { isWebUsb } from '../../utils/device/isWebUsb.ts';
import { openModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { forgetDevice } from './deviceActions.ts';
import { showFailure } from './walletCalls.ts';

/**
 * The device may have done what its lost answer was to tell: it has another id then. Undefined while it can't be
 * asked.
 */
const isErased =
  ({ id, path }: AppDevice, code = ''): Thunk<Promise<boolean | undefined>> =>
  async (_dispatch, _getState, { connect }) => {
    // The device has refused, or was never asked.
    if (/^(Failure|Method)_/.test(code)) return false;
    const response = await connect.getFeatures({ device: { path } });
    return response.success ? !response.payload.initialized && response.payload.device_id !== id : undefined;
  };

/** Erases the selected device and forgets its wallets. */
export const wipeDevice =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const { device, transport } = getState().orvel;
    if (!device) return;
    const wallets = getDeviceInstances(device, getState().devices);

    // The device may leave now, and come back erased from its cable or from another program.
    dispatch({ type: '@orvel/set-unconfirmed-wipe', payload: device.id });
    const response = await connect.wipeDevice({ device: { path: device.path } });
    const isDone = response.success || (await dispatch(isErased(device, response.payload.code)));
    if (isDone !== undefined) dispatch({ type: '@orvel/set-unconfirmed-wipe' });
    if (!response.success && !isDone) return void dispatch(showFailure(response.payload.error));

    // The device has a new id now. The path finds it, whichever device is selected by then.
    const wiped = getState().devices.filter(({ path }) => path === device.path);
    for (const wallet of [...wallets, ...wiped]) await dispatch(forgetDevice(wallet));
    dispatch(addToast({ type: 'device-wiped' }));
    if (isWebUsb(transport)) await dispatch(openModal({ type: 'disconnect-device' }));
  };
