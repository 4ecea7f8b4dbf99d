import {
  enableOnboardingReducer,
  goToStep,
  resetOnboarding,
} from '../actions/onboarding/onboardingActions.ts';
import { setFlag } from '../actions/orvel/orvelActions.ts';
import { isDeviceDifferent } from '../utils/onboarding/onboardingSteps.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Keeps the onboarding's state for as long as it is open; leaving it ends the first run. */
export const onboardingMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const wasOpen = getState().router.app === 'onboarding';
    const result = next(action);
    const state = getState();

    if (action.type === '@orvel/app-changed') {
      if (action.payload === 'onboarding') {
        dispatch(enableOnboardingReducer(true));
      } else if (wasOpen) {
        if (state.orvel.flags.initialRun) dispatch(setFlag('initialRun', false));
        dispatch(resetOnboarding());
      }
    } else if (
      state.onboarding.activeStepId === 'create-or-recover' &&
      state.orvel.device?.features?.initialized &&
      !isDeviceDifferent(state)
    ) {
      // Its wallet has outlived its firmware. Only the welcome has a way out.
      dispatch(goToStep('welcome'));
    }
    return result;
  };
