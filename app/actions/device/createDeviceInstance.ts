import type { AppDevice } from '../../state/AppDevice.ts';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { getNewInstanceNumber } from '../../utils/device/getNewInstanceNumber.ts';
import type { Thunk } from '../Thunk.ts';
import { enablePassphrase } from './enablePassphrase.ts';

/** Adds another wallet of a device, which then asks for its passphrase. Gives whether it was added. */
export const createDeviceInstance =
  (device: AppDevice, useEmptyPassphrase = false): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    if (!device.features || !(await dispatch(enablePassphrase(device)))) return false;
    const { devices } = getState();
    // The settings have changed the record.
    const current = findDeviceInstance(device, devices) ?? device;
    await dispatch({
      type: '@orvel/create-device-instance',
      payload: { ...current, useEmptyPassphrase, instance: getNewInstanceNumber(devices, current) },
    });
    return true;
  };
