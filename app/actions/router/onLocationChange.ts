import type { Thunk } from '../../store/types.ts';
import { onBeforePopState } from './onBeforePopState.ts';

/** Takes over a new address, unless the user has to stay. */
export const onLocationChange =
  (url: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!dispatch(onBeforePopState()) || getState().router.pathname === url) return;
    await dispatch({ type: '@router/location-change', url });
  };
