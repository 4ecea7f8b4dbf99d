/*
 * Tracks the active step, substep and chosen path of the onboarding. Two reducers share one state:
 * reduceAlways handles opening and resetting, and reduce handles the steps only while
 * reducerEnabled is true.
 */
import type { AppAction } from '../actions/AppAction.ts';
import type { OnboardingState } from '../state/OnboardingState.ts';
import { createReducer } from './createReducer.ts';

const initialState: OnboardingState = {
  reducerEnabled: false,
  activeStepId: 'welcome',
  activeSubStep: null,
  path: [],
};

/**
 * Choosing a step clears the substep, which belonged to the step before. Adding a path id that is
 * already there returns the same state, so ids don't repeat.
 */
const reduce = createReducer<OnboardingState>(initialState, {
  '@onboarding/set-step-active': (state, { stepId }) => ({
    ...state,
    activeStepId: stepId,
    activeSubStep: null,
  }),
  '@onboarding/go-to-substep': (state, { subStepId }) => ({ ...state, activeSubStep: subStepId }),
  '@onboarding/add-path': (state, { payload }) =>
    state.path.includes(payload) ? state : { ...state, path: [...state.path, payload] },
  '@onboarding/remove-path': (state, { payload }) => ({
    ...state,
    path: state.path.filter((id) => !payload.includes(id)),
  }),
});

/**
 * A reset also turns reducerEnabled off, since the initial state has it false.
 */
const reduceAlways = createReducer<OnboardingState>(initialState, {
  '@onboarding/enable-onboarding-reducer': (state, { payload: reducerEnabled }) => ({
    ...state,
    reducerEnabled,
  }),
  '@onboarding/reset-onboarding': () => initialState,
});

/** Rests while the onboarding isn't open. */
export const onboarding = (state: OnboardingState | undefined, action: AppAction): OnboardingState => {
  // This has to run first: it supplies the initial state when none exists, and its result decides
  // whether the step actions count. After a reset the second reducer is therefore skipped.
  const next = reduceAlways(state, action);
  return next.reducerEnabled ? reduce(next, action) : next;
};
