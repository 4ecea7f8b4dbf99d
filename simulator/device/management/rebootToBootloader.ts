import type { DeviceMethod } from '../Exchange.ts';
import { isAtLeast } from '../isAtLeast.ts';
import { success } from './replies.ts';

/** The device stays on the bus: the host reads it again right after the answer. */
export const rebootToBootloader: DeviceMethod = async (exchange) => {
  const { model, firmware, device } = exchange;
  if (model === 'sorn' || !isAtLeast(firmware, [1, 10, 0], [0, 0, 0])) {
    exchange.fail('Failure_UnexpectedMessage', 'Unexpected message');
  }
  await exchange.confirm('ButtonRequest_ProtectCall', 'Restart into the bootloader?');
  device.start(true);
  return success('Rebooting');
};
