/**
 * Describes how far an update of the desktop application has come, with the facts that go with it.
 * `DesktopUpdateState` ties them together.
 */
export const UpdateState = {
  Checking: 'checking',
  Available: 'available',
  NotAvailable: 'not-available',
  Downloading: 'downloading',
  Ready: 'ready',
  EarlyAccessEnable: 'early-access-enable',
  EarlyAccessDisable: 'early-access-disable',
} as const;
/**
 * Shares its name with the constant, so one import serves as value and type.
 */
export type UpdateState = (typeof UpdateState)[keyof typeof UpdateState];

export interface UpdateInfo {
  version: string;
  releaseDate: string;
  isManualCheck?: boolean;
  downloadedFile?: string;
}

export interface UpdateError {
  message: string;
  /** Only the error of a check has it. */
  isManualCheck?: boolean;
  isInstallation?: true;
}

/**
 * Either verifying or downloading, never both.
 */
export type UpdateProgress =
  { verifying: true } | { percent: number; bytesPerSecond: number; total: number; transferred: number };

export type UpdateWindow = 'maximized' | 'hidden';

export interface DesktopUpdateState {
  enabled: boolean;
  state: UpdateState;
  window: UpdateWindow;
  allowPrerelease: boolean;
  latest?: UpdateInfo;
  progress?: UpdateProgress;
}
