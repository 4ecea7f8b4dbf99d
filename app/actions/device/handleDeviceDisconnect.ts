import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { getDeviceInstances } from '../../utils/device/getDeviceInstances.ts';
import { getFirstDeviceInstances } from '../../utils/device/getFirstDeviceInstances.ts';
import type { Thunk } from '../Thunk.ts';
import { selectDevice } from './selectDevice.ts';

/** Finds another selection when the selected device was unplugged or forgotten. */
export const handleDeviceDisconnect =
  (device: DeviceReport | AppDevice): Thunk =>
  (dispatch, getState) => {
    const { orvel, devices, router } = getState();
    const selected = orvel.device;
    if (!selected || selected.path !== device.path) return;

    // They wait for this very device to come back.
    if (router.app === 'onboarding' || router.app === 'firmware' || router.app === 'firmware-custom') {
      dispatch(selectDevice());
      return;
    }

    const instances = getDeviceInstances(selected, devices);
    if (instances.length && findDeviceInstance(selected, instances)) return;
    dispatch(selectDevice(instances[0] ?? getFirstDeviceInstances(devices)[0]));
  };
