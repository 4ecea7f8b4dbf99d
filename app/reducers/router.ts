import type { AppName, Route } from '../tables/ROUTES.ts';
import type { AccountParams } from '../utils/router/getAccountParamsFromUrl.ts';
import { routeInfoForUrl } from '../utils/router/routeInfoForUrl.ts';
import { createReducer } from './createReducer.ts';

export type RouteParams = AccountParams | { cancelable: true };

export interface RouterState {
  loaded: boolean;
  url: string;
  /** What stands before the first "#". */
  pathname: string;
  hash?: string;
  app: AppName;
  route?: Route;
  params?: RouteParams;
}

const initialState: RouterState = { loaded: false, url: '/', pathname: '/', app: 'unknown' };

export const router = createReducer<RouterState>(initialState, {
  '@router/location-change': (_, { url }) => {
    const [pathname = '', hash] = url.split('#');
    return { loaded: true, url, pathname, hash, ...routeInfoForUrl(url) };
  },
});
