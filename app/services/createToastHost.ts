/*
 * Keeps the list of visible toasts and tells subscribers when it changes. show and dismiss both go
 * through update, which stores a new array before it calls the listeners, so getToasts already
 * gives them the new state.
 */
import type { NotificationEntry } from '../state/NotificationEntry.ts';
import type { ToastHost } from './Services.ts';

export type ShownToast = Parameters<ToastHost['show']>[1] & { entry: NotificationEntry };

export interface ToastList extends ToastHost {
  /** The oldest first. */
  getToasts(): readonly ShownToast[];
  subscribe(listener: () => void): () => void;
}

/** Holds the toasts that are on the screen, for the container that draws them. */
export const createToastHost = (): ToastList => {
  let toasts: readonly ShownToast[] = [];
  const listeners = new Set<() => void>();
  // The old array is left untouched, so a changed reference signals a changed list.
  const update = (next: readonly ShownToast[]) => {
    toasts = next;
    for (const listener of listeners) listener();
  };
  return {
    show: (entry, options) => update([...toasts, { ...options, entry }]),
    dismiss: (id) => update(toasts.filter(({ toastId }) => toastId !== id)),
    getToasts: () => toasts,
    subscribe: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
};
