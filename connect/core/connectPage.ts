/*
 * Hands the messages of the surrounding page and of other windows of this origin to a `HostLink`,
 * and disposes of it when the page goes.
 */
import { HostLink } from './HostLink.ts';

/** Connects the core with the page around it. */
export const connectPage = (early: MessageEvent[]) => {
  const link = new HostLink({
    origin: window.location.origin,
    referrer: document.referrer,
    postToHost: (message, targetOrigin) => window.parent.postMessage(message, targetOrigin),
  });

  const listen = (event: MessageEvent) => {
    // In a page that isn't framed, `window.parent` is `window` itself and therefore no host.
    const isHost = event.source === window.parent && event.source !== window;
    const isOwnPopup = event.source !== window && event.origin === window.location.origin;
    if (isHost || isOwnPopup) link.onMessage(event);
  };
  // Messages that came before pass through the same filter, ahead of new ones.
  early.forEach(listen);
  window.addEventListener('message', listen);
  window.addEventListener('pagehide', () => link.dispose());
};
