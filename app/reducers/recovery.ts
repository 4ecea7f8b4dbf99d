/*
 * Holds the choices, progress and error of a device recovery. Setting a status leaves an earlier
 * error in place; only a reset, which restores the initial state, removes the error field
 * altogether.
 */
import type { RecoveryState } from '../state/RecoveryState.ts';
import { createReducer } from './createReducer.ts';

const initialState: RecoveryState = { advancedRecovery: false, wordsCount: 12, status: 'initial' };

export const recovery = createReducer<RecoveryState>(initialState, {
  '@recovery/recovery-set-words-count': (state, { payload: wordsCount }) => ({ ...state, wordsCount }),
  '@recovery/recovery-set-advanced-recovery': (state, { payload: advancedRecovery }) => ({
    ...state,
    advancedRecovery,
  }),
  '@recovery/set-error': (state, { payload: error }) => ({ ...state, error }),
  '@recovery/set-status': (state, { payload: status }) => ({ ...state, status }),
  '@recovery/reset-reducer': () => initialState,
});
