import { closeNotification } from '../actions/notifications/notificationActions.ts';
import type { NotificationEntry } from '../state/NotificationEntry.ts';
import type { AppMiddleware } from './Middleware.ts';

const AUTO_CLOSE = 5000;

/** What a failed check of parameters says is of no use to the user. */
const withoutInnerError = (entry: NotificationEntry): NotificationEntry =>
  'error' in entry && typeof entry.error === 'string' && entry.error.includes('assertType:')
    ? { ...entry, error: '' }
    : entry;

/** Shows toasts, and takes them away when their entries are closed. */
export const toastMiddleware: AppMiddleware =
  ({ dispatch }, { toasts }) =>
  (next) =>
  (action) => {
    const result = next(action);
    if (action.type === '@notification/close') toasts.dismiss(action.payload);
    if (action.type === '@notification/toast') {
      const { id, autoClose = AUTO_CLOSE } = action.payload;
      toasts.show(withoutInnerError(action.payload), {
        toastId: id,
        autoClose,
        onClose: () => void dispatch(closeNotification(id)),
      });
    }
    return result;
  };
