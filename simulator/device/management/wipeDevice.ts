/*
 * Empties the device once the person confirms: the stored data is replaced, then sessions are
 * cleared and the device is locked.
 */
import type { DeviceMethod } from '../Exchange.ts';
import { emptyDevice } from '../storage.ts';
import { success } from './replies.ts';

export const wipeDevice: DeviceMethod = async (exchange) => {
  const { device } = exchange;
  await exchange.confirm('ButtonRequest_WipeDevice', 'Wipe this device?', 'All its data will be lost.');
  const { model, firmware, bootloader } = device.stored;
  // Placed after the spread so that the old bootloader value wins.
  device.keep({ ...emptyDevice(model, firmware), bootloader });
  device.sessions.clear();
  device.lock();
  return success('Device wiped');
};
