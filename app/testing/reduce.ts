import type { AppAction } from '../actions/AppAction.ts';
import { rootReducer } from '../reducers/rootReducer.ts';
import type { AppState } from '../state/AppState.ts';

/** The state after these actions, without middlewares. */
export const reduce = (...actions: AppAction[]): AppState =>
  actions.reduce<AppState | undefined>(rootReducer, undefined) ??
  rootReducer(undefined, { type: '@orvel/ready' });
