import type { DeviceMethod } from '../Exchange.ts';
import type { Model, Version } from '../storage.ts';
import { success } from './replies.ts';

const MAGIC: Record<Model, string> = { ilvar: 'QVXF', sorn: 'QVXV' };

export const firmwareErase: DeviceMethod = async (exchange) => {
  const { device } = exchange;
  if (device.stored.firmware && !device.updating) {
    await exchange.confirm(
      'ButtonRequest_ProtectCall',
      'Install new firmware?',
      'Keep your recovery seed at hand.',
    );
  }
  device.updating = true;
  device.keep({ firmware: null });
  return success('');
};

/** The image begins with the model's letters and the version's three numbers. */
export const firmwareUpload: DeviceMethod = async (exchange, { payload }) => {
  const { device } = exchange;
  const image = Buffer.from(payload);
  if (image.length < 7 || image.toString('latin1', 0, 4) !== MAGIC[device.stored.model]) {
    exchange.fail('Failure_FirmwareError', 'Not a firmware image for this device');
  }
  device.keep({ firmware: [...image.subarray(4, 7)] as Version });
  return success('');
};

/** All images are there: the device restarts with the last one. */
export const firmwareRequest: DeviceMethod = async ({ device }) => {
  device.restart();
  return { type: 'FirmwareRequest', message: {} };
};
