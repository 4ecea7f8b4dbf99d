import { setCrashReportAllowed } from '../actions/analytics/crashReportActions.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Crash reports follow the user's choice about usage data. */
export const analyticsMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    const result = next(action);
    if (action.type === '@analytics/enable') dispatch(setCrashReportAllowed(true));
    if (action.type === '@analytics/dispose') dispatch(setCrashReportAllowed(false));
    return result;
  };
