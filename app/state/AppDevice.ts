import type { DeviceMessageObject } from '@orvel/connect';

type Acquired = Extract<DeviceMessageObject, { type: 'acquired' }>;

/** What the core reports of a device. Of those that aren't acquired it knows type, path and label only. */
export interface DeviceReport extends Partial<Omit<Acquired, 'type' | 'path' | 'label'>> {
  type: DeviceMessageObject['type'];
  /** Empty for a remembered device that isn't connected. */
  path: string;
  label: string;
  error?: string;
}

export type DeviceSelfReport = Pick<
  DeviceReport,
  'label' | 'mode' | 'features' | 'firmware' | 'firmwareRelease' | 'unavailableCapabilities'
>;

export interface ButtonRequest {
  code?: string;
  data?: unknown;
}

/** The labeling state of a wallet. The keys are secrets. */
export type DeviceMetadata =
  | { status: 'disabled' | 'cancelled' }
  | { status: 'enabled'; key: string; fileName: string; aesKey: string; walletLabel?: string };

export type ProcessMode = 'sign-tx' | 'confirm-addr';

/** One wallet of a device: the standard one, or one for each passphrase that was opened. */
export interface AppDevice extends DeviceReport {
  /** Tells the wallet; absent until its authorisation. */
  state?: string;
  connected: boolean;
  /** This wallet can be used now. */
  available: boolean;
  /** Kept when the device is unplugged. */
  remember: boolean;
  /** Remembered for this run of the application only. */
  forceRemember?: true;
  /** From 1, on devices with passphrase protection. */
  instance?: number;
  /** The number under which a hidden wallet is shown. */
  walletNumber?: number;
  /** The standard wallet. */
  useEmptyPassphrase: boolean;
  passphraseOnDevice?: boolean;
  /** The passphrase waits to be confirmed. */
  authConfirm?: boolean;
  authFailed?: true;
  /** The requests of the running call, oldest first. */
  buttonRequests: ButtonRequest[];
  metadata: DeviceMetadata;
  processMode?: ProcessMode;
  /** What the device told of itself before it restarted into its bootloader, which knows nothing of the wallet. */
  beforeBootloader?: DeviceSelfReport;
  /** When it was created, selected or given a passphrase. */
  ts?: number;
}
