import { useMemo } from 'react';
import { getOnionUrl } from '../utils/env/onionUrl.ts';
import { useSelector } from './useSelector.ts';

/** The onion address of a page, if it has one and the user wants those. */
export const useExternalLink = (url?: string): string | undefined => {
  const prefersOnion = useSelector(({ orvel }) => orvel.tor && orvel.settings.torOnionLinks);
  return useMemo(() => (url && prefersOnion ? (getOnionUrl(url) ?? url) : url), [url, prefersOnion]);
};
