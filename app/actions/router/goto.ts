import { LOCK_ROUTER } from '../../tables/LOCKS.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { buildUrl, type GivenParams } from '../../utils/router/buildUrl.ts';
import { findRouteByName } from '../../utils/router/findRoute.ts';
import { lockRouter } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';
import { getNextUrl, onBeforePopState, onLocationChange } from './onLocationChange.ts';

/**
 * Goes to a route by its name. A foreground application opens above the page, holds the router's lock and
 * leaves no trace in the history.
 */
export const goto =
  (name: RouteName, params?: GivenParams, preserveHash = false): Thunk<Promise<void>> =>
  async (dispatch, getState, { history }) => {
    const { orvel } = getState();
    const url = buildUrl(name, params);
    const fullUrl = preserveHash ? url + history.location.hash : url;
    // An application that is open already keeps the router's lock.
    if (fullUrl === getNextUrl(getState)) return;
    if (orvel.locks.includes(LOCK_ROUTER)) dispatch(lockRouter(false));
    if (!dispatch(onBeforePopState())) return;

    const change = dispatch(onLocationChange(fullUrl));
    if (!findRouteByName(name)?.isForegroundApp) {
      history.push(fullUrl);
      await change;
      return;
    }
    dispatch(lockRouter(true));
    try {
      await change;
    } catch (error) {
      // Nothing is shown that could be closed.
      dispatch(lockRouter(false));
      throw error;
    }
  };
