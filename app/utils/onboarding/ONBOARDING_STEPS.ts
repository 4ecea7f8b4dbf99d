import type { OnboardingPath, OnboardingStepId } from '../../state/OnboardingState.ts';
import type { Prerequisite } from '../../state/OrvelState.ts';

/** "device-different" is any other device than the one that was unplugged. */
export type StepPrerequisite = Prerequisite | 'device-different';

export interface OnboardingStep {
  id: OnboardingStepId;
  /** Its stage in the progress bar. */
  stepGroup?: number;
  /** Without it the step belongs to every path. */
  path?: OnboardingPath[];
  /** While one of these holds, its help is shown in the step's place. */
  prerequisites: StepPrerequisite[];
}

const NO_USABLE_DEVICE: StepPrerequisite[] = [
  'transport-bridge',
  'device-seedless',
  'device-unacquired',
  'device-unknown',
  'device-unreadable',
];
const DEFAULT_PREREQUISITES: StepPrerequisite[] = [
  ...NO_USABLE_DEVICE,
  'device-bootloader',
  'device-disconnected',
];
const WRONG_DEVICE: StepPrerequisite[] = ['device-recovery-mode', 'device-different'];
const EXTRA_PREREQUISITES: StepPrerequisite[] = ['device-initialize', ...WRONG_DEVICE];

const BEFORE_SEED = [...DEFAULT_PREREQUISITES, ...WRONG_DEVICE];
const AFTER_SEED = [...DEFAULT_PREREQUISITES, ...EXTRA_PREREQUISITES];

export const ONBOARDING_STEPS: OnboardingStep[] = [
  { id: 'welcome', prerequisites: DEFAULT_PREREQUISITES },
  // The device leaves and comes back in its bootloader here.
  { id: 'firmware', stepGroup: 0, prerequisites: [...NO_USABLE_DEVICE, ...WRONG_DEVICE] },
  { id: 'create-or-recover', stepGroup: 1, path: ['recovery', 'create'], prerequisites: BEFORE_SEED },
  { id: 'reset-device', stepGroup: 1, path: ['create'], prerequisites: BEFORE_SEED },
  { id: 'recovery', stepGroup: 1, path: ['recovery'], prerequisites: DEFAULT_PREREQUISITES },
  { id: 'security', stepGroup: 1, path: ['recovery', 'create'], prerequisites: AFTER_SEED },
  { id: 'backup', stepGroup: 1, path: ['create'], prerequisites: AFTER_SEED },
  { id: 'set-pin', stepGroup: 2, path: ['recovery', 'create'], prerequisites: AFTER_SEED },
  { id: 'coins', stepGroup: 3, prerequisites: AFTER_SEED },
  { id: 'final', stepGroup: 4, prerequisites: AFTER_SEED },
];
