/*
 * Passes payment links from two sources to the same action, handleCoinUri: the "uri" parameter of
 * the page's address, and the desktop shell's 'protocol/open' message. Without a desktop object,
 * only the address is followed.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { handleCoinUri } from '../../../actions/protocol/handleCoinUri.ts';
import { useActions } from '../../../hooks/useActions.ts';
import type { PageHistory } from '../../../services/createPageHistory.ts';
import type { DesktopApi } from '../../../services/DesktopApi.ts';

const readUri = () => new URLSearchParams(location.search).get('uri');

/** Takes the payment links that come in the page's address or from other programs. */
export const CoinProtocolHandler = ({ history, desktop }: { history: PageHistory; desktop?: DesktopApi }) => {
  const actions = useActions({ handleCoinUri });
  // readUri returns a string or null, which React compares by value, so a navigation that keeps
  // the same link neither renders again nor handles the link twice.
  const uri = useSyncExternalStore(history.listen, readUri);

  useEffect(() => {
    if (uri) actions.handleCoinUri(uri);
  }, [uri, actions]);

  useEffect(() => {
    desktop?.on('protocol/open', actions.handleCoinUri);
    return () => desktop?.removeAllListeners('protocol/open');
  }, [desktop, actions]);

  return null;
};
