/*
 * Looks routes up by name or by address; addresses are reduced to their path first, so hash
 * parameters don't matter.
 */
import { type AppName, ROUTES, type Route } from '../../tables/ROUTES.ts';
import { routePathOfUrl } from './urlParts.ts';

export const findRouteByName = (name: string): Route | undefined =>
  ROUTES.find((route) => route.name === name);

/**
 * The path must equal the pattern as a whole; there is no matching by prefix.
 */
export const routeForUrl = (url: string): Route | undefined => {
  const path = routePathOfUrl(url);
  return ROUTES.find(({ pattern }) => pattern === path);
};

export const appForUrl = (url: string): AppName => routeForUrl(url)?.app ?? 'unknown';
