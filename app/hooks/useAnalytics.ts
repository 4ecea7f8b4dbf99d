import { disposeAnalytics, enableAnalytics, reportAnalytics } from '../actions/analytics/analyticsActions.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

/** The user's choice about usage data, and the ways to change it. */
export const useAnalytics = () => ({
  ...useSelector((state) => state.analytics),
  ...useActions({ report: reportAnalytics, enable: enableAnalytics, dispose: disposeAnalytics }),
});
