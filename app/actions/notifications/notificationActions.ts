/*
 * Builds the plain actions that close, mark or remove notifications: closing goes by id, the other
 * two carry the entries themselves.
 */
import type { NotificationEntry } from '../../state/NotificationEntry.ts';
import type { ActionOf } from '../AppAction.ts';

/**
 * The id is the one the entry got when it was added.
 */
export const closeNotification = (id: number): ActionOf<'@notification/close'> => ({
  type: '@notification/close',
  payload: id,
});

/** Marks entries as seen, all of them when none are given. */
export const resetUnseen = (entries?: NotificationEntry[]): ActionOf<'@notification/reset-unseen'> => ({
  type: '@notification/reset-unseen',
  payload: entries,
});

export const removeNotifications = (
  entries: NotificationEntry | NotificationEntry[],
): ActionOf<'@notification/remove'> => ({ type: '@notification/remove', payload: entries });
