import { ONION_HOSTS } from '../../tables/URLS.ts';

/** The address of the same page within Tor, for domains that are served there. */
export const getOnionUrl = (url: string): string | undefined => {
  if (!URL.canParse(url)) return undefined;
  const { hostname, pathname, search } = new URL(url);
  const labels = hostname.split('.');
  const domain = labels.slice(-2).join('.');
  if (!Object.hasOwn(ONION_HOSTS, domain)) return undefined;
  const host = [...labels.slice(0, -2), ONION_HOSTS[domain]].join('.');
  return `http://${host}${pathname}${search}`;
};

export const getTorUrlOrOriginal = (url: string): string => {
  const onionUrl = getOnionUrl(url);
  // A query can hold a token.
  if (!onionUrl) console.warn(`tor url is not available for ${url.replace(/[?#].*/s, '')}`);
  return onionUrl ?? url;
};
