import type { DesktopEvents } from '../DesktopApi.ts';
import { ProviderError, type ProviderHost } from './AbstractMetadataProvider.ts';

type OauthResponse = DesktopEvents['oauth/response'];

/** The user has given up the sign-in, which is no failure to show. */
export const WINDOW_CLOSED = 'window closed';

const POPUP_POLL_INTERVAL = 1000;
/** The message of a popup may arrive after it has closed. */
const POPUP_GRACE = 5000;

export const getOauthReceiverUrl = async ({ desktop }: ProviderHost): Promise<string | undefined> =>
  desktop
    ? desktop.getHttpReceiverAddress('/oauth').catch(() => undefined)
    : `${location.origin}/static/oauth/oauth_receiver.html`;

const findError = (answer: URLSearchParams): string | undefined => {
  const error = answer.get('error');
  if (error === 'access_denied') return WINDOW_CLOSED;
  if (error) return [error, answer.get('error_description')].filter(Boolean).join(': ');
  return answer.get('code') ? undefined : 'Unexpected response form data provider';
};

/** In a plain browser, the receiver's page posts to the window that opened it. Gives the way to stop. */
const listenToPopup = (
  popup: { closed: boolean } | null,
  hear: (response: OauthResponse) => void,
  onClosed: () => void,
) => {
  const onMessage = ({ origin, data }: MessageEvent) => {
    if (origin === location.origin && data?.key === 'brenik-oauth') hear(data);
  };
  let grace: ReturnType<typeof setTimeout> | undefined;
  const poll = setInterval(() => {
    if (!popup || popup.closed) grace ??= setTimeout(onClosed, POPUP_GRACE);
  }, POPUP_POLL_INTERVAL);
  window.addEventListener('message', onMessage);
  return () => {
    clearInterval(poll);
    clearTimeout(grace);
    window.removeEventListener('message', onMessage);
  };
};

/** Opens a sign-in page and waits for its answer, which holds a code. */
export const runOauthFlow = (
  address: URL,
  { desktop, openWindow }: ProviderHost,
  signal: AbortSignal,
): Promise<URLSearchParams> =>
  new Promise((resolve, reject) => {
    let stop = () => desktop?.removeAllListeners('oauth/response');
    const end = () => {
      stop();
      signal.removeEventListener('abort', giveUp);
    };
    const fail = (error: string) => {
      end();
      reject(new ProviderError('AUTH_ERROR', error));
    };
    const giveUp = () => fail(WINDOW_CLOSED);
    const hear = ({ search, hash }: OauthResponse) => {
      const answer = new URLSearchParams((search || hash || '').replace(/^#/, ''));
      // Any site can send the browser to the receiver: it may neither bring its own drive nor end the wait.
      if (answer.get('state') !== address.searchParams.get('state')) return;
      desktop?.appFocus();
      const error = findError(answer);
      if (error) return fail(error);
      end();
      resolve(answer);
    };

    if (signal.aborted) return giveUp();
    signal.addEventListener('abort', giveUp);
    desktop?.on('oauth/response', hear);
    const popup = openWindow(address.href);
    if (!desktop) stop = listenToPopup(popup, hear, giveUp);
  });
