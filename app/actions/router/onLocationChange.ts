import type { AppState } from '../../state/AppState.ts';
import { LOCK_ROUTER, LOCK_UI } from '../../tables/LOCKS.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';

/** Where the user wants to go. The page may change only once a device is free. */
const getNavigation = perStore((): { destination?: { url: string } } => ({}));

/** Where the user is, or will be in a moment. */
export const getNextUrl = (getState: () => AppState): string =>
  (getNavigation(getState).destination ?? getState().router).url;

/** Takes over a new address, unless the user has to stay. */
export const onLocationChange =
  (url: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!dispatch(onBeforePopState()) || getNextUrl(getState) === url) return;
    const destination = { url };
    const navigation = getNavigation(getState);
    navigation.destination = destination;
    try {
      await dispatch({ type: '@router/location-change', url });
    } finally {
      if (navigation.destination === destination) navigation.destination = undefined;
    }
  };

/** Whether the user may go to another page now. */
export const onBeforePopState = (): Thunk<boolean> => (_dispatch, getState) => {
  const { orvel, modal } = getState();
  const isLocked = orvel.locks.includes(LOCK_ROUTER) || orvel.locks.includes(LOCK_UI);
  return !isLocked && modal.context === '@modal/context-none';
};
