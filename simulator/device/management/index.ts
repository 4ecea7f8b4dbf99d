/*
 * Maps request types to their handlers in two tables, one for normal running and one for the
 * bootloader, and defines the handlers that are only a few lines long. Handlers listed in both
 * tables have to work without firmware, as initialize and features do by branching on the
 * bootloader state.
 */
import { randomBytes } from 'node:crypto';
import type { DeviceMethod } from '../Exchange.ts';
import { applySettings } from './applySettings.ts';
import { backupDevice } from './backupDevice.ts';
import { changePin } from './changePin.ts';
import { features } from './features.ts';
import { firmwareErase, firmwareRequest, firmwareUpload } from './firmware.ts';
import { initialize } from './initialize.ts';
import { loadDevice } from './loadDevice.ts';
import { rebootToBootloader } from './rebootToBootloader.ts';
import { recoveryDevice } from './recoveryDevice.ts';
import { success } from './replies.ts';
import { resetDevice } from './resetDevice.ts';
import { wipeDevice } from './wipeDevice.ts';

/**
 * Passes no session id and asks the person nothing, so it works on a locked device too.
 */
const getFeatures: DeviceMethod = async ({ device }) => features(device);

/**
 * Without button_protection the message goes straight back and the person sees no question.
 */
const ping: DeviceMethod = async (exchange, { message, button_protection }) => {
  if (button_protection) await exchange.confirm('ButtonRequest_ProtectCall', 'Answer a ping?');
  return success(message);
};

/**
 * The bytes are drawn only once the confirmation has resolved. A request for 16 gets 16, one for
 * 5000 gets 1024.
 */
const getEntropy: DeviceMethod = async (exchange, { size }) => {
  await exchange.confirm('ButtonRequest_ProtectCall', 'Send random numbers to the computer?');
  return { type: 'Entropy', message: { entropy: randomBytes(Math.min(size, 1024)) } };
};

const lockDevice: DeviceMethod = async ({ device }) => {
  device.lock();
  return success('Session cleared');
};

const endSession: DeviceMethod = async ({ device }) => {
  device.sessions.end();
  return success('Session ended');
};

/**
 * Bitwise OR gives a signed 32-bit number, and the shift by zero makes it unsigned again: flag
 * 0x80000000 would otherwise be stored as -2147483648.
 */
const applyFlags: DeviceMethod = async ({ device }, { flags }) => {
  // Flags are only ever set, until the device is wiped.
  device.keep({ flags: (device.stored.flags | flags) >>> 0 });
  return success('Flags applied');
};

/** The methods that set the device up or belong to no chain, by request type. */
export const managementMethods: Record<string, DeviceMethod> = {
  Initialize: initialize,
  GetFeatures: getFeatures,
  Ping: ping,
  GetEntropy: getEntropy,
  LockDevice: lockDevice,
  EndSession: endSession,
  ResetDevice: resetDevice,
  BackupDevice: backupDevice,
  RecoveryDevice: recoveryDevice,
  LoadDevice: loadDevice,
  WipeDevice: wipeDevice,
  ChangePin: changePin,
  ApplySettings: applySettings,
  ApplyFlags: applyFlags,
  RebootToBootloader: rebootToBootloader,
};

/** All that a device can do without firmware. */
export const bootloaderMethods: Record<string, DeviceMethod> = {
  Initialize: initialize,
  GetFeatures: getFeatures,
  Ping: ping,
  WipeDevice: wipeDevice,
  FirmwareErase: firmwareErase,
  FirmwareUpload: firmwareUpload,
  FirmwareRequest: firmwareRequest,
};
