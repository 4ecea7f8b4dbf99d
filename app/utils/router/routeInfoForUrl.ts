/*
 * Resolves an address to its app, route and parameters. The app decides how the hash is read: as
 * an account for the wallet, otherwise as the cancelable flag.
 */
import type { RouterState } from '../../state/RouterState.ts';
import { routeForUrl } from './findRoute.ts';
import { getAccountParamsFromUrl } from './getAccountParamsFromUrl.ts';
import { getHashSegments } from './urlParts.ts';

export type RouteInfo = Pick<RouterState, 'app' | 'route' | 'params'>;

/** What an address shows. */
export const routeInfoForUrl = (url: string): RouteInfo => {
  const route = routeForUrl(url);
  if (!route) return { app: 'unknown' };
  const { app, params } = route;
  if (app === 'wallet') return { app, route, params: getAccountParamsFromUrl(url) };
  // A route that takes no parameters ignores its hash, so "/onboarding#/true" isn't cancelable.
  return { app, route, params: params && getCancelableParamFromUrl(url) };
};

/** Whether a foreground application may be left before its end. */
export const getCancelableParamFromUrl = (url: string): { cancelable: true } | undefined =>
  getHashSegments(url)[0] === 'true' ? { cancelable: true } : undefined;
