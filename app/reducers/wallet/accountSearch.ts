/*
 * Holds the search text and coin filter for the account list. Selecting a device or changing the
 * networks clears both, because the list they applied to may differ.
 */
import type { AccountSearchState } from '../../state/wallet/SelectedAccountState.ts';
import { createReducer } from '../createReducer.ts';

export const accountSearch = createReducer<AccountSearchState>(
  {},
  {
    '@account-search/set-search-string': (state, { payload: searchString }) => ({ ...state, searchString }),
    '@account-search/set-coin-filter': (state, { payload: coinFilter }) => ({ ...state, coinFilter }),
    '@wallet-settings/change-networks': () => ({}),
    '@orvel/select-device': () => ({}),
  },
);
