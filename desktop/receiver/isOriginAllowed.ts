import { MAKERS_DOMAIN, PARTNER_WALLET_DOMAIN, UPSTREAM_DOMAIN } from '../network/domains.ts';

/** Pages that may call a route which names no others. */
export const DEFAULT_ORIGINS = [
  '127.0.0.1',
  'localhost',
  MAKERS_DOMAIN,
  PARTNER_WALLET_DOMAIN,
  `*.${MAKERS_DOMAIN}`,
  `*.${PARTNER_WALLET_DOMAIN}`,
  `*.${UPSTREAM_DOMAIN}`,
];

/** Whether one of the entries admits the host: "*" any, "*.domain" its subdomains, "" a request without a referer. */
export const isOriginAllowed = (entries: readonly string[], referer: string | undefined): boolean => {
  if (entries.includes('*')) return true;
  if (!referer) return entries.includes('');
  if (!URL.canParse(referer)) return false;
  const host = new URL(referer).hostname;
  return entries.some((entry) => (entry.startsWith('*.') ? host.endsWith(entry.slice(1)) : host === entry));
};
