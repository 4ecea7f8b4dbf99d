/*
 * Keeps the points that the user has ticked for the backup, its status and its error. Ticked keys
 * stay in the order of ticking. A reset hands back the shared `initialState` object itself, so it
 * must not be mutated.
 */
import type { BackupState } from '../state/BackupState.ts';
import { createReducer } from './createReducer.ts';

const initialState: BackupState = { userConfirmed: [], status: 'initial' };

export const backup = createReducer<BackupState>(initialState, {
  '@backup/toggle-checkbox-by-key': (state, { payload }) => ({
    ...state,
    userConfirmed: state.userConfirmed.includes(payload)
      ? state.userConfirmed.filter((key) => key !== payload)
      : [...state.userConfirmed, payload],
  }),
  '@backup/set-status': (state, { payload: status }) => ({ ...state, status }),
  '@backup/set-error': (state, { payload: error }) => ({ ...state, error }),
  '@backup/reset-reducer': () => initialState,
});
