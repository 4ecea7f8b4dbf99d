import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { isSameInstance } from '../../utils/device/isSameDevice.ts';
import type { Thunk } from '../Thunk.ts';
import { forgetDevice } from './deviceActions.ts';

/** Forgets the wallets of an unplugged device that the user doesn't keep, with all that belongs to them. */
export const forgetDisconnectedDevices =
  (device: DeviceReport): Thunk =>
  (dispatch, getState) => {
    const { devices, orvel } = getState();
    const isSelected = (wallet: AppDevice) => isSameInstance(wallet, orvel.device);
    // From its bootloader a device tells no id.
    const forgotten = devices.filter(
      ({ features, remember, id, path }) =>
        features && !remember && (id === device.id || path === device.path),
    );
    // The selected one last: the selection would move on to wallets that are gone next, and open them.
    forgotten.sort((a, b) => Number(isSelected(a)) - Number(isSelected(b)));
    for (const wallet of forgotten) dispatch(forgetDevice(wallet));
  };
