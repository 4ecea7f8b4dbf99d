import { ERRORS, UI } from '../constants/index.ts';
import type { Device } from '../device/index.ts';
import type { Call } from './Call.ts';

/** The device that a call names, or the only one there is; else the host has to choose. */
export const pickDevice = async (call: Call): Promise<Device> => {
  const { core, method } = call;
  const { deviceList } = core;
  if (!deviceList) throw ERRORS.TypedError('Transport_Missing');
  const webusb = deviceList.transportType() === 'WebUsbPlugin';

  if (method.devicePath) {
    const device = deviceList.getDevice(method.devicePath);
    if (!device) throw ERRORS.TypedError('Device_NotFound');
    if (!device.unreadableError) return device;
  } else {
    const [device, ...others] = deviceList.allDevices();
    if (device && !others.length && !webusb && !device.unreadableError) return device;
  }

  const choice = core.ui.createUiPromise(call, UI.RECEIVE_DEVICE);
  await call.openWindow();
  const devices = deviceList.asArray();
  const [only] = devices;
  let path: string | undefined;
  if (only && devices.length === 1 && only.type !== 'unreadable' && !webusb) {
    core.ui.removeUiPromise(choice);
    path = only.path;
  } else {
    call.post(UI.SELECT_DEVICE, { webusb, devices });
    const { payload } = await choice.promise;
    if (payload.remember) core.preferredDevice = payload.device;
    path = payload.device?.path;
  }

  const device = path === undefined ? undefined : core.deviceList?.getDevice(path);
  if (!device) throw ERRORS.TypedError('Device_NotFound');
  return device;
};
