import { LOCK_ROUTER, LOCK_UI } from '../../tables/LOCKS.ts';
import type { Thunk } from '../Thunk.ts';

/** Takes over a new address, unless the user has to stay. */
export const onLocationChange =
  (url: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!dispatch(onBeforePopState()) || getState().router.url === url) return;
    await dispatch({ type: '@router/location-change', url });
  };

/** Whether the user may go to another page now. */
export const onBeforePopState = (): Thunk<boolean> => (_dispatch, getState) => {
  const { orvel, modal } = getState();
  const isLocked = orvel.locks.includes(LOCK_ROUTER) || orvel.locks.includes(LOCK_UI);
  return !isLocked && modal.context === '@modal/context-none';
};
