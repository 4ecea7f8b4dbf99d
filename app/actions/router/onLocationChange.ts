import { LOCK_ROUTER, LOCK_UI } from '../../tables/LOCKS.ts';
import type { Thunk } from '../Thunk.ts';

/** By store, where the user wants to go. The page may change only once a device is free. */
const destinations = new WeakMap<object, { url: string }>();

/** Where the user is, or will be in a moment. */
export const getNextUrl = (): Thunk<string> => (_dispatch, getState) =>
  (destinations.get(getState) ?? getState().router).url;

/** Takes over a new address, unless the user has to stay. */
export const onLocationChange =
  (url: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!dispatch(onBeforePopState()) || dispatch(getNextUrl()) === url) return;
    const destination = { url };
    destinations.set(getState, destination);
    try {
      await dispatch({ type: '@router/location-change', url });
    } finally {
      if (destinations.get(getState) === destination) destinations.delete(getState);
    }
  };

/** Whether the user may go to another page now. */
export const onBeforePopState = (): Thunk<boolean> => (_dispatch, getState) => {
  const { orvel, modal } = getState();
  const isLocked = orvel.locks.includes(LOCK_ROUTER) || orvel.locks.includes(LOCK_UI);
  return !isLocked && modal.context === '@modal/context-none';
};
