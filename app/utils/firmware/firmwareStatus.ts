/*
 * Answers questions about the course of a firmware update: whether it may be canceled, whether the
 * device has yet to restart, and which status the user should see.
 */
import type { FirmwareState, FirmwareUpdateStatus } from '../../state/FirmwareState.ts';

const CANCELABLE: FirmwareUpdateStatus[] = [
  'initial',
  'check-seed',
  'waiting-for-bootloader',
  'partially-done',
  'done',
  'error',
];

export const isCancelable = (status: FirmwareUpdateStatus): boolean => CANCELABLE.includes(status);

export const isAwaitingRestart = (status: FirmwareUpdateStatus): boolean =>
  status === 'wait-for-reboot' || status === 'reconnect-in-normal';

/**
 * True from the intermediary firmware's installation until the one after it begins.
 */
export const isSecondInstallationDue = ({
  intermediaryInstalled,
  subsequentInstalling,
}: FirmwareState): boolean => intermediaryInstalled && !subsequentInstalling;

/** Once the device has taken all of its last image, the user needn't wait for its return. */
export const getShownStatus = (firmware: FirmwareState): FirmwareUpdateStatus => {
  const { status, installingProgress } = firmware;
  const isUploaded = installingProgress === 100 && (status === 'unplug' || isAwaitingRestart(status));
  // With a second installation due, 100 percent is that of the intermediary image, so the real
  // status stays.
  return isUploaded && !isSecondInstallationDue(firmware) ? 'done' : status;
};
