import { useState } from 'react';
import { useDispatch } from 'react-redux';
import { type ActionCreatorsMapObject, bindActionCreators } from 'redux';
import type { AppAction } from '../actions/AppAction.ts';
import type { Thunk } from '../actions/Thunk.ts';

type Creator = (...args: never[]) => AppAction | Thunk<unknown>;

/** Views don't wait for plain actions. */
type Bound<Create extends Creator> = (
  ...args: Parameters<Create>
) => ReturnType<Create> extends Thunk<infer Result> ? Result : undefined;

/** Functions that dispatch what the creators make. They stay the same for the component's life. */
export const useActions = <Creators extends Record<string, Creator>>(creators: Creators) => {
  const dispatch = useDispatch();
  const [bound] = useState(() => bindActionCreators(creators as ActionCreatorsMapObject, dispatch));
  return bound as { [Name in keyof Creators]: Bound<Creators[Name]> };
};
