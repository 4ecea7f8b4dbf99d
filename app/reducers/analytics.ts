/*
 * Keeps the user's choice on analytics. Enabling and disposing both count as an answer, so both
 * set `confirmed`; init lays its payload over the state.
 */
import type { AnalyticsState } from '../state/OrvelState.ts';
import { createReducer } from './createReducer.ts';

export const analytics = createReducer<AnalyticsState>(
  { confirmed: false },
  {
    '@analytics/init': (state, { payload }) => ({ ...state, ...payload }),
    '@analytics/enable': (state) => ({ ...state, enabled: true, confirmed: true }),
    '@analytics/dispose': (state) => ({ ...state, enabled: false, confirmed: true }),
  },
);
