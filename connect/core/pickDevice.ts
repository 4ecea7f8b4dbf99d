/*
 * Settles on a device in two stages: straight from the list when a path or a single readable
 * device decides it, otherwise after the popup is there, with a question to the host if the choice
 * is still open. With WebUSB even a single device is put to the choice.
 */
import { ERRORS, UI } from '../constants/index.ts';
import type { Device } from '../device/index.ts';
import { UiMessage } from '../message/index.ts';
import type { AbstractMethod } from './AbstractMethod.ts';
import type { Devices } from './Devices.ts';

/** The device that a call names, or the only one there is; else the host has to choose. */
export const pickDevice = async (
  method: AbstractMethod,
  devices: Devices,
  popup: boolean,
): Promise<Device> => {
  const { list } = devices;
  if (!list) throw ERRORS.TypedError('Transport_Missing');
  const webusb = list.transportType() === 'WebUsbPlugin';

  // An unplugged device has an empty one.
  if (method.devicePath !== null) {
    const device = list.getDevice(method.devicePath);
    if (!device) throw ERRORS.TypedError('Device_NotFound');
    if (!device.unreadableError) return device;
    // Only the popup offers a choice of devices.
    if (!popup) throw ERRORS.TypedError('Device_NotFound', `Device can't be read: ${device.unreadableError}`);
  } else {
    const [device, ...others] = list.allDevices();
    if (device && !others.length && !webusb && !device.unreadableError) return device;
  }

  // Created before the wait for the popup, so that an answer has a promise to settle from the
  // start.
  const choice = method.createUiPromise(UI.RECEIVE_DEVICE);
  await method.getPopupPromise().promise;
  const reports = list.asArray();
  const [only] = reports;
  let path: string | undefined;
  if (only && reports.length === 1 && only.type !== 'unreadable' && !webusb) {
    // Nobody is asked in this case, so the promise would stay open.
    method.removeUiPromise(choice);
    path = only.path;
  } else {
    method.postMessage(UiMessage(UI.SELECT_DEVICE, { webusb, devices: reports }));
    const { payload } = await choice.promise;
    if (payload.remember) devices.preferred = payload.device;
    path = payload.device?.path;
  }

  // Looked up anew, because the device or the whole list may have gone during the wait.
  const device = path === undefined ? undefined : devices.list?.getDevice(path);
  if (!device) throw ERRORS.TypedError('Device_NotFound');
  return device;
};
