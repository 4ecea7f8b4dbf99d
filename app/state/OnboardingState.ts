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
  activeStepId: OnboardingStepId;
  activeSubStep: string | null;
  path: OnboardingPath[];
}
