import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { createReducer } from '../createReducer.ts';

export interface AccountSearchState {
  coinFilter?: NetworkSymbol;
  searchString?: string;
}

export const accountSearch = createReducer<AccountSearchState>(
  {},
  {
    '@account-search/set-search-string': (state, { payload: searchString }) => ({ ...state, searchString }),
    '@account-search/set-coin-filter': (state, { payload: coinFilter }) => ({ ...state, coinFilter }),
    '@wallet-settings/change-networks': () => ({}),
    '@orvel/select-device': () => ({}),
  },
);
