import type { Route } from '../../tables/ROUTES.ts';
import { routeForUrl } from '../../utils/router/findRoute.ts';
import { lockRouter } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';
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

/** What is shown behind a foreground application: the history doesn't know of those. */
export const getBackgroundRoute =
  (): Thunk<Route | undefined> =>
  (_dispatch, _getState, { history }) =>
    routeForUrl(history.location.pathname + history.location.hash);
