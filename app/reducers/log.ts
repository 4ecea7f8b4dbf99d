import type { LogState } from '../state/LogState.ts';
import { createReducer } from './createReducer.ts';

const MAX_ENTRIES = 200;

export const log = createReducer<LogState>(
  { excludeBalanceRelated: false, entries: [] },
  {
    '@log/add': (state, { payload }) => ({
      ...state,
      entries: [...state.entries, payload].slice(-MAX_ENTRIES),
    }),
    '@log/toggle-exclude-balance-related': (state) => ({
      ...state,
      excludeBalanceRelated: !state.excludeBalanceRelated,
    }),
  },
);
