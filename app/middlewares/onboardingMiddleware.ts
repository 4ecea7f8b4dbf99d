import {
  enableOnboardingReducer,
  resetOnboarding,
  restartOnboarding,
} from '../actions/onboarding/onboardingActions.ts';
import { setFlag } from '../actions/orvel/orvelActions.ts';
import type { AppState } from '../state/AppState.ts';
import { isDeviceDifferent } from '../utils/onboarding/onboardingSteps.ts';
import type { AppMiddleware } from './Middleware.ts';

/**
 * A wallet has outlived its firmware, or an empty device, which has no id, was swapped for one in use. Neither may
 * get firmware or a seed here, where nobody asks for a backup.
 */
const isSetUpAlready = ({ onboarding, firmware, orvel }: AppState) =>
  (onboarding.activeStepId === 'create-or-recover' ||
    (onboarding.activeStepId === 'firmware' &&
      (firmware.status === 'initial' || firmware.status === 'waiting-for-bootloader'))) &&
  !!orvel.device?.features?.initialized;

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
    } else if (isSetUpAlready(state) && !isDeviceDifferent(state)) {
      // Only the welcome has a way out.
      dispatch(restartOnboarding());
    }
    return result;
  };
