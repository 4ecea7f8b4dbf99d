import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { sortByTimestamp } from '../../utils/device/sortDevices.ts';
import type { Thunk } from '../Thunk.ts';

/** Selects a wallet, or none. Of a device that the core reports, the wallet that was used last. */
export const selectDevice =
  (device?: AppDevice | DeviceReport): Thunk<Promise<unknown>> =>
  (dispatch, getState) => {
    const { devices } = getState();
    let payload: AppDevice | undefined;
    if (device && 'ts' in device && typeof device.ts === 'number') {
      payload = findDeviceInstance(device, devices);
    } else if (device) {
      [payload] = sortByTimestamp(devices.filter(({ path }) => path === device.path));
    }
    return dispatch({ type: '@orvel/select-device', payload });
  };
