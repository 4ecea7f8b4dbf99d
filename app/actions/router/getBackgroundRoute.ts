import type { Thunk } from '../../store/types.ts';
import type { Route } from '../../tables/ROUTES.ts';
import { routeForUrl } from '../../utils/router/findRoute.ts';

/** What is shown behind a foreground application: the history doesn't know of those. */
export const getBackgroundRoute =
  (): Thunk<Route | undefined> =>
  (_dispatch, _getState, { history }) =>
    routeForUrl(history.location.pathname + history.location.hash);
