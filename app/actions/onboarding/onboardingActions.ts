import type { ActionOf } from '../AppAction.ts';

export const resetOnboarding = (): ActionOf<'@onboarding/reset-onboarding'> => ({
  type: '@onboarding/reset-onboarding',
});

export const enableOnboardingReducer = (
  payload: boolean,
): ActionOf<'@onboarding/enable-onboarding-reducer'> => ({
  type: '@onboarding/enable-onboarding-reducer',
  payload,
});
