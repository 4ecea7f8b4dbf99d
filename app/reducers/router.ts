/*
 * Derives the current route from each location change. The previous state is discarded, so an old
 * hash or route parameter can't linger.
 */
import type { RouterState } from '../state/RouterState.ts';
import { routeInfoForUrl } from '../utils/router/routeInfoForUrl.ts';
import { createReducer } from './createReducer.ts';

const initialState: RouterState = { loaded: false, url: '/', pathname: '/', app: 'unknown' };

export const router = createReducer<RouterState>(initialState, {
  '@router/location-change': (_, { url }) => {
    // Without a '#' the hash is undefined. With several, as in '/a#b#c', pathname is '/a', hash is
    // 'b' and the rest is dropped.
    const [pathname = '', hash] = url.split('#');
    return { loaded: true, url, pathname, hash, ...routeInfoForUrl(url) };
  },
});
