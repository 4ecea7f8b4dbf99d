/*
 * Mirrors the shell's Tor status in the store and, while Tor is on, replaces window.fetch by a
 * version that rewrites addresses. Turning Tor off or unmounting puts the former fetch back.
 */
import { useEffect, useLayoutEffect } from 'react';
import { updateTorStatus } from '../../../actions/orvel/orvelActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { DesktopApi } from '../../../services/DesktopApi.ts';
import { getTorUrlOrOriginal } from '../../../utils/env/onionUrl.ts';

/** Learns whether Tor runs. While it does, requests to our servers go to their onion addresses. */
export const TorFetchSwitch = ({ desktop }: { desktop?: DesktopApi }) => {
  const isTorOn = useSelector(({ orvel }) => orvel.tor);
  const actions = useActions({ updateTorStatus });

  // A layout effect runs before the ordinary effects of the same commit, so their requests already
  // use the replacement.
  useLayoutEffect(() => {
    if (!isTorOn) return;
    const ownFetch = window.fetch;
    // Only string addresses are rewritten; URL and Request objects pass unchanged.
    window.fetch = (request, options) =>
      ownFetch(typeof request === 'string' ? getTorUrlOrOriginal(request) : request, options);
    return () => {
      window.fetch = ownFetch;
    };
  }, [isTorOn]);

  useEffect(() => {
    // Listening comes before asking, or a quick answer could be missed.
    desktop?.on('tor/status', actions.updateTorStatus);
    desktop?.getStatus();
  }, [desktop, actions]);

  return null;
};
