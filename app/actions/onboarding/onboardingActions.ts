/*
 * Moves the user through the onboarding steps and along the chosen path. The plain actions name a
 * step, a sub-step or a path outright, while the thunks work out the neighbouring step from the
 * path and active step in the state. A path therefore has to be added before the step that depends
 * on it is sought.
 */
import type { OnboardingPath, OnboardingState, OnboardingStepId } from '../../state/OnboardingState.ts';
import { ONBOARDING_STEPS } from '../../utils/onboarding/ONBOARDING_STEPS.ts';
import { isStepInPath } from '../../utils/onboarding/onboardingSteps.ts';
import type { ActionOf } from '../AppAction.ts';
import { goto } from '../router/goto.ts';
import type { Thunk } from '../Thunk.ts';

export const resetOnboarding = (): ActionOf<'@onboarding/reset-onboarding'> => ({
  type: '@onboarding/reset-onboarding',
});

export const enableOnboardingReducer = (
  payload: boolean,
): ActionOf<'@onboarding/enable-onboarding-reducer'> => ({
  type: '@onboarding/enable-onboarding-reducer',
  payload,
});

export const goToStep = (stepId: OnboardingStepId): ActionOf<'@onboarding/set-step-active'> => ({
  type: '@onboarding/set-step-active',
  stepId,
});

export const goToSubStep = (subStepId: string): ActionOf<'@onboarding/go-to-substep'> => ({
  type: '@onboarding/go-to-substep',
  subStepId,
});

export const addPath = (payload: OnboardingPath): ActionOf<'@onboarding/add-path'> => ({
  type: '@onboarding/add-path',
  payload,
});

/**
 * Steps outside the path are dropped before the offset is applied, so it counts just the steps
 * this user sees: after `create-or-recover`, the path `create` gives `reset-device` and `recovery`
 * gives `recovery`.
 */
const findNeighbour = ({ path, activeStepId }: OnboardingState, offset: 1 | -1) => {
  const steps = ONBOARDING_STEPS.filter((step) => isStepInPath(step, path));
  const step = steps[steps.findIndex(({ id }) => id === activeStepId) + offset];
  if (!step) throw new Error(`no ${offset > 0 ? 'next' : 'prev'} step exists`);
  return step.id;
};

export const goToNextStep =
  (stepId?: OnboardingStepId): Thunk =>
  (dispatch, getState) => {
    dispatch(goToStep(stepId ?? findNeighbour(getState().onboarding, 1)));
  };

export const goToPreviousStep =
  (stepId?: OnboardingStepId): Thunk =>
  (dispatch, getState) => {
    const previous = stepId ?? findNeighbour(getState().onboarding, -1);
    // Back at the choice, neither path may remain, or the next choice would be added to the old
    // one.
    if (previous === 'create-or-recover')
      dispatch({ type: '@onboarding/remove-path', payload: ['create', 'recovery'] });
    dispatch(goToStep(previous));
  };

/** Begins at the welcome, with nothing left of what was done to another device. */
export const restartOnboarding = (): Thunk => (dispatch, getState) => {
  dispatch(resetOnboarding());
  // Switched on after the reset, so that the reset can't undo it.
  dispatch(enableOnboardingReducer(true));
  dispatch({ type: '@firmware/reset-reducer' });
  dispatch({ type: '@backup/reset-reducer' });
  dispatch({ type: '@recovery/reset-reducer' });
  // Within onboarding the reset is enough, and no navigation is started.
  if (getState().router.app !== 'onboarding') void dispatch(goto('onboarding-index'));
};
