/*
 * Builds a route's address, with its parameters behind the hash.
 */
import { DEFAULT_ACCOUNT_TYPE } from '../../tables/RENDERER_CONSTANTS.ts';
import type { RouteName, RouteParamName } from '../../tables/ROUTES.ts';
import { findRouteByName } from './findRoute.ts';

export type GivenParams = { [Name in RouteParamName]?: string | number | boolean };

/** A route's address with those of the parameters that it takes, in their order. */
export const buildUrl = (name: RouteName, params: GivenParams = {}): string => {
  // An unknown name leads to the root.
  const route = findRouteByName(name);
  if (!route) return '/';
  // The default account type is left out: btc, 1 and normal give "/accounts#/btc/1". An index of 0
  // stays, since only undefined counts as not given.
  const values = (route.params ?? [])
    .filter((key) => params[key] !== undefined)
    .filter((key) => key !== 'accountType' || params[key] !== DEFAULT_ACCOUNT_TYPE)
    .map((key) => `/${params[key]}`);
  return values.length ? `${route.pattern}#${values.join('')}` : route.pattern;
};
