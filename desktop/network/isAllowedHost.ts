/*
 * Holds the hosts that scripts may reach and checks a hostname against them. `__PAGE_HOSTS__` is
 * joined to the list once, as the module loads.
 */
import {
  CRASH_REPORTS_HOST,
  MAKERS_DOMAIN,
  MAKERS_ONION,
  PARTNER_WALLET_DOMAIN,
  TRADE_DOMAIN,
  UPSTREAM_DOMAIN,
} from './domains.ts';

/** Hosts that scripts may reach, each with its subdomains. */
const ALLOWED_HOSTS = [
  'localhost',
  '127.0.0.1',
  TRADE_DOMAIN,
  'api.releases.example',
  'api.dropboxapi.com',
  'content.dropboxapi.com',
  'notify.dropboxapi.com',
  CRASH_REPORTS_HOST,
  'oauth2.googleapis.com',
  'www.googleapis.com',
  'api.coin-prices.example',
  PARTNER_WALLET_DOMAIN,
  UPSTREAM_DOMAIN,
  `test.${PARTNER_WALLET_DOMAIN}`,
  `static.${PARTNER_WALLET_DOMAIN}`,
  `wallet.${MAKERS_DOMAIN}`,
  MAKERS_DOMAIN,
  MAKERS_ONION,
  `static.${MAKERS_DOMAIN}`,
  `connect.${MAKERS_DOMAIN}`,
  ...(typeof __PAGE_HOSTS__ === 'object' ? __PAGE_HOSTS__ : []),
];

/**
 * The dot keeps look-alikes out: `a.localhost` passes, `notlocalhost` doesn't. Case counts, so the
 * host has to come in lower case.
 */
export const isAllowedHost = (host: string): boolean =>
  ALLOWED_HOSTS.some((allowed) => host === allowed || host.endsWith(`.${allowed}`));
