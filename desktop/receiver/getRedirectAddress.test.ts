/*
 * Checks how a partner's return path becomes an address of the page, and which paths are turned
 * down. A second table checks whether a window's address already shows the buy detail to which a
 * return leads.
 */
import { describe, expect, test } from 'vitest';
import { getRedirectAddress, showsBuyDetail } from './getRedirectAddress.ts';

const SRC = 'http://localhost/';

describe('returns that the redirect page reads', () => {
  test.each([
    'detail/btc/normal/0-1a2b3c4d/payment-id',
    'offers/btc/normal/0/qf/CZ/EUR/100/BTC',
    'sell-offers/eth/normal/1/qc/DE/EUR/0.1/ETH',
    'sell-offers/btc/normal/0/qf/DE/EUR/500/BTC/custom/12/300',
  ])('%s', (route) => {
    const address = `${SRC}coinmarket-redirect#${route}`;
    expect(getRedirectAddress(SRC, `/coinmarket-redirect/${route}`)).toBe(address);
    // The "#" and the appended query are both removed, so this spelling leads to the same address
    // as the plain one.
    expect(getRedirectAddress(SRC, `/coinmarket-redirect/#${route}?status=done`)).toBe(address);
  });
});

describe('other paths', () => {
  // Segments made only of dots are refused, also when written as "%2E%2e", though they fit the
  // segment pattern. The pattern is anchored at the start, so a leading "/settings" fails too.
  test.each([
    '',
    '/coinmarket-redirect/',
    '/coinmarket-redirect/detail/btc/normal/0',
    '/coinmarket-redirect/detail/btc/normal/0/a/b',
    '/coinmarket-redirect/detail/btc/normal/0/..',
    '/coinmarket-redirect/detail/btc/../0/x',
    '/coinmarket-redirect/detail/btc/%2E%2e/0/x',
    '/coinmarket-redirect/detail/btc/normal/x/y',
    '/coinmarket-redirect/offers/btc/normal/0/qx/CZ/EUR/100/BTC',
    '/settings/coinmarket-redirect/detail/btc/normal/0/x',
    '@evil.example/coinmarket-redirect/detail/btc/normal/0/x',
  ])('%s', (path) => expect(getRedirectAddress(SRC, path)).toBeUndefined());
});

const DETAIL = 'http://localhost/accounts/coinmarket/buy/detail';

// Parts missing from the address count as btc, 0 and normal, so a bare detail address shows the
// first account and "#/btc/1" a normal one. Of "1-1a2b3c4d" only the 1 is compared. The detail
// path must be in the pathname, not behind the "#".
test.each([
  ['detail/btc/normal/0/x', `${DETAIL}/#/btc/0/normal`, true],
  ['detail/btc/normal/0/x', `${DETAIL}/`, true],
  ['detail/btc/normal/1-1a2b3c4d/x', `${DETAIL}#/btc/1`, true],
  ['detail/btc/segwit/1/x', `${DETAIL}#/btc/1`, false],
  ['detail/eth/normal/0/x', `${DETAIL}/`, false],
  ['detail/btc/normal/0/x', 'http://localhost/#/accounts/coinmarket/buy/detail/#/btc/0/normal', false],
  ['offers/btc/normal/0/qf/CZ/EUR/1/BTC', `${DETAIL}/#/btc/0/normal`, false],
])('%s at %s: already shown %s', (route, address, expected) =>
  expect(showsBuyDetail(address, `/coinmarket-redirect/${route}`)).toBe(expected),
);
