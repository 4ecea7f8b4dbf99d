import type { AppDevice } from '../../state/AppDevice.ts';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { getNewInstanceNumber } from '../../utils/device/getNewInstanceNumber.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { showFailure, whileAt } from './walletCalls.ts';

/** Adds another wallet of a device, which then asks for its passphrase. Gives whether it was added. */
export const createDeviceInstance =
  (device: AppDevice, useEmptyPassphrase = false): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    if (!device.features) return false;
    if (!device.features.passphrase_protection) {
      const { path } = device;
      const call = connect.applySettings({ device: { path }, use_passphrase: true });
      const response = await dispatch(whileAt('page', call));
      if (!response.success) {
        dispatch(showFailure(response.payload.error));
        return false;
      }
      dispatch(addToast({ type: 'settings-applied' }));
    }
    const { devices } = getState();
    // The settings have changed the record.
    const current = findDeviceInstance(device, devices) ?? device;
    await dispatch({
      type: '@orvel/create-device-instance',
      payload: { ...current, useEmptyPassphrase, instance: getNewInstanceNumber(devices, current) },
    });
    return true;
  };
