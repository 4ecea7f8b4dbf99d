import type { AppAction } from '../actions/AppAction.ts';
import type { AppStore } from '../actions/Thunk.ts';
import type { Services } from '../services/Services.ts';

/** Passes an action on, to the middlewares below and the reducers. */
export type Next = (action: AppAction) => unknown;

export type AppMiddleware = (
  store: Pick<AppStore, 'dispatch' | 'getState'>,
  services: Services,
) => (next: Next) => (action: AppAction) => unknown;
