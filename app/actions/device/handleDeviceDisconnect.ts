import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import type { AppName } from '../../tables/ROUTES.ts';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { getDeviceInstances } from '../../utils/device/getDeviceInstances.ts';
import { getFirstDeviceInstances } from '../../utils/device/getFirstDeviceInstances.ts';
import type { Thunk } from '../Thunk.ts';
import { selectDevice } from './selectDevice.ts';

const WAITING_APPS = new Set<AppName>(['onboarding', 'firmware', 'firmware-custom', 'backup', 'recovery']);

/** An application that waits for its very device to come back. */
export const isWaitingApp = (app: AppName): boolean => WAITING_APPS.has(app);

/** Finds another selection when the selected device was unplugged or forgotten. */
export const handleDeviceDisconnect =
  (device: DeviceReport | AppDevice): Thunk =>
  (dispatch, getState) => {
    const { orvel, devices, router } = getState();
    const selected = orvel.device;
    if (!selected || selected.path !== device.path) return;

    if (isWaitingApp(router.app)) {
      dispatch(selectDevice());
      return;
    }

    const instances = getDeviceInstances(selected, devices);
    // A bootloader tells no id, and has one record.
    if (findDeviceInstance(selected, selected.id ? instances : devices)) return;
    dispatch(selectDevice(instances[0] ?? getFirstDeviceInstances(devices)[0]));
  };
