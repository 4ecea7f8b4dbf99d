import { createHash } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import type { DeviceMethod, Exchange } from '../Exchange.ts';
import { isAtLeast } from '../isAtLeast.ts';
import type { Model, Version } from '../storage.ts';
import { success } from './replies.ts';

const MAGIC: Record<Model, string> = { ilvar: 'QVXF', sorn: 'QVXV' };
/** Ilvar images carry it in front, for bootloaders below 1.8.0. Newer ones refuse it. */
const OLD_HEADER = { magic: 'QVXR', size: 256 };
const STEPS = 20;

const magicOf = (image: Buffer) => image.toString('latin1', 0, 4);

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

/** Throws once the cable is pulled. */
async function showProgress(exchange: Exchange, milliseconds: number): Promise<void> {
  for (let step = 1; step <= STEPS; step++) {
    await wait(milliseconds / STEPS);
    exchange.show(['Installing firmware', '█'.repeat(step).padEnd(STEPS, '░')]);
  }
}

/** The image begins with the model's letters and the version's three numbers. */
export const firmwareUpload: DeviceMethod = async (exchange, { payload }) => {
  const { device } = exchange;
  const { model, bootloader } = device.stored;
  let image = Buffer.from(payload);
  if (magicOf(image) === OLD_HEADER.magic && !isAtLeast(bootloader, [1, 8, 0], [2, 0, 0])) {
    image = image.subarray(OLD_HEADER.size);
  }
  if (image.length < 7 || magicOf(image) !== MAGIC[model]) {
    exchange.fail('Failure_FirmwareError', 'Not a firmware image for this device');
  }
  if (device.armed.refuseImage) {
    delete device.armed.refuseImage;
    exchange.fail('Failure_FirmwareError', 'Invalid firmware signature');
  }
  if (device.uploadTime > 0) await showProgress(exchange, device.uploadTime);
  if (device.asksFingerprint) {
    const fingerprint = createHash('sha256').update(image).digest('hex');
    await exchange.confirm(
      'ButtonRequest_FirmwareCheck',
      'Compare fingerprints',
      ...fingerprint.match(/.{16}/g)!,
    );
  }
  device.keep({ firmware: [...image.subarray(4, 7)] as Version });
  return success('');
};

/** All images are there: the device restarts with the last one, or waits for its cable to be pulled. */
export const firmwareRequest: DeviceMethod = async ({ device }) => {
  if (isAtLeast(device.stored.bootloader, [1, 10, 0], [2, 0, 0])) device.restart();
  else device.awaitsCable = true;
  return { type: 'FirmwareRequest', message: {} };
};
