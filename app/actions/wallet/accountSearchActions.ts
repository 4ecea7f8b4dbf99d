/*
 * Builds plain actions for the account search, where leaving out the argument gives an undefined
 * payload, which both action types allow.
 */
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { ActionOf } from '../AppAction.ts';

export const setCoinFilter = (payload?: NetworkSymbol): ActionOf<'@account-search/set-coin-filter'> => ({
  type: '@account-search/set-coin-filter',
  payload,
});

export const setSearchString = (payload?: string): ActionOf<'@account-search/set-search-string'> => ({
  type: '@account-search/set-search-string',
  payload,
});
