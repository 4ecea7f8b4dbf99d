import type { BrenikConnectClient } from '@orvel/connect';
import type { AppAction } from '../actions/AppAction.ts';
import type { AppState } from '../state/AppState.ts';
import type { NotificationEntry } from '../state/NotificationEntry.ts';
import type { PageHistory } from '../utils/router/createPageHistory.ts';

/** Where toasts appear. */
export interface ToastHost {
  show(
    entry: NotificationEntry,
    options: { toastId: number; autoClose: number | false; onClose(): void },
  ): void;
  /** Does nothing when the toast isn't shown. */
  dismiss(toastId: number): void;
}

/** What the store reaches the world through. */
export interface Services {
  /** In thunks and middlewares its device calls hold the device lock. */
  connect: BrenikConnectClient;
  history: PageHistory;
  toasts: ToastHost;
}

export type Thunk<Result = void> = (
  dispatch: Dispatch,
  getState: () => AppState,
  services: Services,
) => Result;

export interface Dispatch {
  <Result>(thunk: Thunk<Result>): Result;
  /**
   * Completes when the action has reached the reducers. Nearly all have by the time this returns: only a
   * selection of a device or a change of page may have to wait.
   */
  <Action extends AppAction>(action: Action): Promise<Action>;
}

export interface AppStore {
  dispatch: Dispatch;
  getState(): AppState;
  subscribe(listener: () => void): () => void;
}

/** Passes an action on, to the middlewares below and the reducers. */
export type Next = (action: AppAction) => unknown;

export type AppMiddleware = (
  store: Pick<AppStore, 'dispatch' | 'getState'>,
  services: Services,
) => (next: Next) => (action: AppAction) => unknown;
