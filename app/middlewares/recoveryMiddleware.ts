import { rerun, resetRecoveryReducer, setRecoveryStatus } from '../actions/recovery/recoveryActions.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Follows the entry of a seed, and takes it up again with a device that was left in the middle of it. */
export const recoveryMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    if (
      action.type === '@orvel/app-changed' &&
      (action.payload === 'recovery' || action.payload === 'onboarding')
    ) {
      dispatch(resetRecoveryReducer());
    }
    const result = next(action);
    const { recovery, analytics, router } = getState();

    if (action.type === 'ui-request_word' && recovery.status === 'waiting-for-confirmation') {
      dispatch(setRecoveryStatus('in-progress'));
    }
    if (
      (action.type === '@orvel/select-device' || action.type === '@orvel/update-selected-device') &&
      action.payload?.connected &&
      action.payload.features?.recovery_mode &&
      recovery.status !== 'in-progress'
    ) {
      // The welcome goes on once the user has answered its question.
      if (!analytics.confirmed && router.app === 'onboarding') dispatch(setRecoveryStatus('in-progress'));
      else void dispatch(rerun());
    }
    return result;
  };
