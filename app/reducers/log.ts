import type { AppAction } from '../actions/AppAction.ts';
import { createReducer } from './createReducer.ts';

export interface LogEntry {
  /** In milliseconds. */
  time: number;
  /** Made for the log, in place of the action itself. */
  custom: boolean;
  action: AppAction | { type: string; payload?: unknown };
}

export interface LogState {
  excludeBalanceRelated: boolean;
  /** Oldest first. */
  entries: LogEntry[];
}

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
