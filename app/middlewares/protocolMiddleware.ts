import { closeNotification } from '../actions/notifications/notificationActions.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Only the newest payment link is on offer: its toast comes after this action. */
export const protocolMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const result = next(action);
    if (action.type !== '@protocol/save-coin-protocol') return result;
    for (const { type, closed, id } of getState().notifications)
      if (type === 'coin-scheme-protocol' && !closed) dispatch(closeNotification(id));
    return result;
  };
