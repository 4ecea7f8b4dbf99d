import type { NotificationEntry } from '../state/NotificationEntry.ts';
import { createReducer } from './createReducer.ts';

type State = NotificationEntry[];

/** Newest first. */
export const notifications = createReducer<State>([], {
  '@notification/toast': (state, { payload }) => [payload, ...state],
  '@notification/event': (state, { payload }) => [payload, ...state],
  '@notification/close': (state, { payload }) =>
    state.map((entry) => (entry.id === payload ? { ...entry, closed: true } : entry)),
  '@notification/reset-unseen': (state, { payload }) => {
    // Without a payload ids stays undefined and all entries become seen; an empty list gives an
    // empty set and marks none.
    const ids = payload && new Set(payload.map(({ id }) => id));
    return state.map((entry) => (!ids || ids.has(entry.id) ? { ...entry, seen: true } : entry));
  },
  '@notification/remove': (state, { payload }) => {
    // Wrapping and flattening lets the payload be one notification or an array of them.
    const ids = new Set([payload].flat().map(({ id }) => id));
    return state.filter(({ id }) => !ids.has(id));
  },
});
