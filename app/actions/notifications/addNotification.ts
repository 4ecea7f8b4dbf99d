import type { EventPayload, NotificationEntry, ToastPayload } from '../../state/NotificationEntry.ts';
import type { Thunk } from '../Thunk.ts';

let lastId = 0;

/** The time, or more when several entries are made in one millisecond. */
const getNextId = () => {
  lastId = Math.max(Date.now(), lastId + 1);
  return lastId;
};

/** Tells the user at once. */
export const addToast =
  (payload: ToastPayload): Thunk =>
  (dispatch, getState) => {
    const { device } = getState().orvel;
    const entry: NotificationEntry = { context: 'toast', id: getNextId(), device, seen: true, ...payload };
    dispatch({ type: '@notification/toast', payload: entry });
  };

/** Adds to the list of notifications. */
export const addEvent =
  (payload: EventPayload): Thunk =>
  (dispatch, getState) => {
    const { device } = getState().orvel;
    const entry: NotificationEntry = { context: 'event', id: getNextId(), device, ...payload };
    dispatch({ type: '@notification/event', payload: entry });
  };
