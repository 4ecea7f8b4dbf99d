import type { DeviceReport } from './AppDevice.ts';

export type OnboardingStepId =
  | 'welcome'
  | 'firmware'
  | 'create-or-recover'
  | 'reset-device'
  | 'recovery'
  | 'security'
  | 'backup'
  | 'set-pin'
  | 'coins'
  | 'final';

/** A new wallet, or one from a recovery seed. */
export type OnboardingPath = 'create' | 'recovery';

export interface OnboardingState {
  reducerEnabled: boolean;
  /** The device that is being set up, once it has been unplugged. */
  prevDevice: DeviceReport | null;
  activeStepId: OnboardingStepId;
  activeSubStep: string | null;
  path: OnboardingPath[];
}
