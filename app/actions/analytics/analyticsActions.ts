import type { AnalyticsState } from '../../state/OrvelState.ts';
import { randomId } from '../../utils/env/randomAlphanumeric.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';
import { setCrashReportAllowed } from './crashReportActions.ts';

export interface AnalyticsEvent {
  type: string;
  payload?: unknown;
}

/** Until the user has answered, the switch shows as on and nothing is reported. */
export const initAnalytics =
  (stored: Partial<AnalyticsState> = {}): Thunk =>
  (dispatch, _getState, { crashReporter }) => {
    const instanceId = stored.instanceId || randomId();
    const confirmed = !!stored.confirmed;
    const enabled = !confirmed || !!stored.enabled;
    dispatch({
      type: '@analytics/init',
      payload: { instanceId, sessionId: randomId(), sessionStart: Date.now(), enabled, confirmed },
    });
    crashReporter?.setUser(instanceId);
    dispatch(setCrashReportAllowed(confirmed && enabled));
  };

export const enableAnalytics = (): ActionOf<'@analytics/enable'> => ({ type: '@analytics/enable' });

export const disposeAnalytics = (): ActionOf<'@analytics/dispose'> => ({ type: '@analytics/dispose' });

/** Usage data is collected nowhere: the user's choice governs crash reports alone. */
export const reportAnalytics =
  (_event?: AnalyticsEvent): Thunk =>
  () => {};
