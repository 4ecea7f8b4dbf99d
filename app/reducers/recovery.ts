import { createReducer } from './createReducer.ts';

export type RecoveryStatus =
  | 'initial'
  | 'select-word-count'
  | 'select-recovery-type'
  | 'waiting-for-confirmation'
  | 'in-progress'
  | 'finished';

export interface RecoveryState {
  /** The words are entered on a matrix. */
  advancedRecovery: boolean;
  wordsCount: 12 | 18 | 24;
  /** Empty when there is none. */
  error: string;
  status: RecoveryStatus;
}

const initialState: RecoveryState = { advancedRecovery: false, wordsCount: 12, error: '', status: 'initial' };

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
