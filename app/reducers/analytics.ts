import { createReducer } from './createReducer.ts';

export interface AnalyticsState {
  sessionId?: string;
  instanceId?: string;
  enabled?: boolean;
  /** In milliseconds. */
  sessionStart?: number;
  /** The user has answered the question. */
  confirmed: boolean;
}

export const analytics = createReducer<AnalyticsState>(
  { confirmed: false },
  {
    '@analytics/init': (state, { payload }) => ({ ...state, ...payload }),
    '@analytics/enable': (state) => ({ ...state, enabled: true, confirmed: true }),
    '@analytics/dispose': (state) => ({ ...state, enabled: false, confirmed: true }),
  },
);
