import type { Services } from '../services/Services.ts';
import type { AppState } from '../state/AppState.ts';
import type { AppAction } from './AppAction.ts';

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
