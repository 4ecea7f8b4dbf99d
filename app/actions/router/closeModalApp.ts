import type { Thunk } from '../../store/types.ts';
import { lockRouter } from '../orvel/orvelActions.ts';
import { getBackgroundRoute } from './getBackgroundRoute.ts';
import { goto } from './goto.ts';
import { onLocationChange } from './onLocationChange.ts';

/** Leaves a foreground application for the page behind it. */
export const closeModalApp =
  (preserveParams = true): Thunk<Promise<void>> =>
  async (dispatch, _getState, { history }) => {
    dispatch(lockRouter(false));
    const { pathname, hash } = history.location;
    if (dispatch(getBackgroundRoute())?.isForegroundApp) await dispatch(goto('orvel-index'));
    else if (!preserveParams && hash) history.push(pathname);
    else await dispatch(onLocationChange(pathname + hash));
  };
