/*
 * Sets, changes or removes the PIN, and stores nothing until the confirmation, the current PIN and
 * any new PIN have all gone through.
 */
import type { DeviceMethod } from '../Exchange.ts';
import { checkPin, choosePin } from './pin.ts';
import { success } from './replies.ts';

export const changePin: DeviceMethod = async (exchange, { remove }) => {
  const { device } = exchange;
  if (!device.stored.words) exchange.fail('Failure_NotInitialized', 'Device not initialized');
  const action = remove ? 'Remove the PIN?' : device.stored.pin ? 'Change the PIN?' : 'Set a PIN?';
  await exchange.confirm('ButtonRequest_ProtectCall', action);
  // Not unlock, which would skip the question on a device that is already open.
  await checkPin(exchange);
  const pin = remove ? '' : await choosePin(exchange);
  device.unlocked = true;
  device.keep({ pin });
  return success(remove ? 'PIN removed' : 'PIN changed');
};
