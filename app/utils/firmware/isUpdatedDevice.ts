import type { DeviceReport } from '../../state/AppDevice.ts';
import type { AppState } from '../../state/AppState.ts';
import { getDeviceModel } from '../device/deviceTraits.ts';

/** Whether a device may be that of the open update. Most bootloaders tell the model only. */
export const isUpdatedDevice = (
  { firmware: { prevDevice }, devices }: Pick<AppState, 'firmware' | 'devices'>,
  device: DeviceReport,
): boolean => {
  if (!prevDevice?.id) return true;
  if (device.id || device.mode !== 'bootloader') return device.id === prevDevice.id;
  const isStillHere = devices.some(({ connected, id }) => connected && id === prevDevice.id);
  return !isStillHere && getDeviceModel(device) === getDeviceModel(prevDevice);
};
