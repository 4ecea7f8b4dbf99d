/*
 * Holds the selected account's state exactly as the latest update brings it, and goes back to
 * 'none' on dispose.
 */
import type { SelectedAccountState } from '../../state/wallet/SelectedAccountState.ts';
import { createReducer } from '../createReducer.ts';

const initialState: SelectedAccountState = { status: 'none' };

export const selectedAccount = createReducer<SelectedAccountState>(initialState, {
  '@account/update-selected-account': (_, { payload }) => payload,
  '@account/dispose': () => initialState,
});
