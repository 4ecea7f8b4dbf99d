import type { AppMiddleware } from './Middleware.ts';

/** Every visit begins without the confirmations and the result of the one before. */
export const backupMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const { app } = getState().router;
    const result = next(action);
    if (action.type === '@orvel/app-changed' && (app === 'backup' || app === 'onboarding')) {
      dispatch({ type: '@backup/reset-reducer' });
    }
    return result;
  };
