import type { Reducer } from 'redux';
import type { ActionOf, ActionType, AppAction } from '../actions/AppAction.ts';

export type Handlers<State> = {
  [Type in ActionType]?: (state: State, action: ActionOf<Type>) => State;
};

/** A slice by the table of the actions that change it; any other action leaves it as it is. */
export const createReducer =
  <State>(initialState: State, handlers: Handlers<State>): Reducer<State, AppAction> =>
  (state = initialState, action) => {
    const handle = Object.hasOwn(handlers, action.type) ? handlers[action.type] : undefined;
    return handle ? (handle as (state: State, action: AppAction) => State)(state, action) : state;
  };
