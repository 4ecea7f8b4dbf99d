/*
 * Spreads the onboarding state and its bound actions into one record, together with `goto` and the
 * recovery's `rerun`. `showPinMatrix` is derived from the whole state, so it can change while the
 * onboarding state stays the same.
 */
import {
  addPath,
  goToNextStep,
  goToPreviousStep,
  goToStep,
  goToSubStep,
  restartOnboarding,
} from '../actions/onboarding/onboardingActions.ts';
import { rerun } from '../actions/recovery/recoveryActions.ts';
import { goto } from '../actions/router/goto.ts';
import { isPinRequested } from '../utils/device/deviceRequests.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

export const useOnboarding = () => ({
  ...useSelector((state) => ({ ...state.onboarding, showPinMatrix: isPinRequested(state) })),
  ...useActions({
    goToStep,
    goToSubStep,
    goToNextStep,
    goToPreviousStep,
    addPath,
    restartOnboarding,
    goto,
    rerun,
  }),
});
