import type { AppDevice, DeviceReport } from './AppDevice.ts';

export type FirmwareUpdateStatus =
  | 'initial'
  | 'check-seed'
  | 'waiting-for-bootloader'
  | 'started'
  | 'waiting-for-confirmation'
  | 'installing'
  | 'wait-for-reboot'
  | 'unplug'
  | 'reconnect-in-normal'
  | 'partially-done'
  | 'done'
  | 'error';

export interface FirmwareState {
  status: FirmwareUpdateStatus;
  /** In percent. */
  installingProgress?: number;
  error?: string;
  targetRelease?: DeviceReport['firmwareRelease'];
  /** The device of the update, as it was before it was restarted into its bootloader. */
  prevDevice?: AppDevice;
  /** The user has the recovery seed at hand. */
  hasSeed: boolean;
  /** A second installation follows. */
  intermediaryInstalled: boolean;
  /** This is the second installation. */
  subsequentInstalling: boolean;
}
