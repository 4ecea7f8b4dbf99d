/*
 * Answers questions about the onboarding steps and the device that they are carried out on.
 */
import type { AppState } from '../../state/AppState.ts';
import type { OnboardingPath, OnboardingStepId } from '../../state/OnboardingState.ts';
import { ONBOARDING_STEPS, type OnboardingStep } from './ONBOARDING_STEPS.ts';

/**
 * The step must belong to all the chosen paths; while none is chosen, every step passes.
 */
export const isStepInPath = ({ path: own }: OnboardingStep, path: OnboardingPath[]): boolean =>
  !own || path.every((id) => own.includes(id));

export const findStep = (stepId: OnboardingStepId): OnboardingStep | undefined =>
  ONBOARDING_STEPS.find(({ id }) => id === stepId);

/**
 * Without both ids nothing can be compared, and the device doesn't count as different.
 */
export const isDeviceDifferent = ({ orvel: { lostDevice, device } }: AppState): boolean =>
  !!lostDevice?.id && !!device?.id && lostDevice.id !== device.id;
