/*
 * Checks both directions between routes and addresses: buildUrl writes them and routeInfoForUrl
 * reads them back. The last test guards the route table itself, because the lookups take the first
 * match and would hide a second one.
 */
import { expect, test } from 'vitest';
import { ROUTES, type RouteName } from '../../tables/ROUTES.ts';
import { buildUrl, type GivenParams } from './buildUrl.ts';
import { findRouteByName } from './findRoute.ts';
import { routeInfoForUrl } from './routeInfoForUrl.ts';
import { routePathOfUrl } from './urlParts.ts';

const btc = (accountIndex: number, accountType = 'normal') => ({ symbol: 'btc', accountIndex, accountType });

// Parameters are written in the route's order, whatever the order given, and those that the route
// doesn't take are dropped. A name without a route falls back to "/".
test.each<[RouteName, GivenParams | undefined, string]>([
  ['wallet-send', { accountType: 'segwit', symbol: 'btc', accountIndex: 0 }, '/accounts/send#/btc/0/segwit'],
  ['wallet-index', btc(1), '/accounts#/btc/1'],
  ['wallet-index', { cancelable: true }, '/accounts'],
  ['orvel-switch-device', { cancelable: true }, '/switch-device#/true'],
  ['onboarding-index', { cancelable: true }, '/onboarding'],
  ['orvel-index', undefined, '/'],
  ['settings-device', undefined, '/settings/device'],
  ['nowhere' as RouteName, undefined, '/'],
])('%s with %j is at %s', (name, params, url) => {
  expect(buildUrl(name, params)).toBe(url);
});

// Doubled slashes in the hash are skipped, so "#//btc//3" reads like "#/btc/3". The flag counts
// only as the first segment: "#/x/true" gives nothing. A bad index or an account type that the
// coin lacks loses the parameters but not the route.
test.each([
  ['/accounts#/btc/0', 'wallet-index', btc(0)],
  ['/accounts/#/btc/1/taproot', 'wallet-index', btc(1, 'taproot')],
  ['/accounts#//btc//3', 'wallet-index', btc(3)],
  ['/accounts#/btc/0/normal', 'wallet-index', btc(0)],
  ['/accounts#/btc/x', 'wallet-index', undefined],
  ['/accounts#/eth/2/segwit', 'wallet-index', undefined],
  ['/accounts', 'wallet-index', undefined],
  ['/bridge#/true', 'orvel-bridge', { cancelable: true }],
  ['/bridge#//true/x', 'orvel-bridge', { cancelable: true }],
  ['/bridge#/x/true', 'orvel-bridge', undefined],
  ['/onboarding#/true', 'onboarding-index', undefined],
  ['/', 'orvel-index', undefined],
  ['/nowhere', undefined, undefined],
])('%s shows %s with %j', (url, name, params) => {
  const { app, route, params: found } = routeInfoForUrl(url);
  expect(route?.name).toBe(name);
  expect(found).toEqual(params);
  expect(app).toBe(route?.app ?? 'unknown');
});

test('every route can be reached by its name', () => {
  // A second route of the same name would find the first one here and show up in the list.
  expect(ROUTES.filter((route) => findRouteByName(route.name) !== route)).toEqual([]);
  expect(new Set(ROUTES.map(({ pattern }) => pattern)).size).toBe(ROUTES.length);
  // Just one slash is cut from the end.
  expect(routePathOfUrl('/accounts//')).toBe('/accounts/');
});
