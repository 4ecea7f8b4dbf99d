import { ERRORS, IFRAME } from '../constants/index.ts';
import type { OpenCore } from './createClient.ts';

/** How long the core's page may take to appear. */
const PAGE_LIMIT = 10_000;
/** How long it may stay silent once it has loaded. */
const SILENCE_LIMIT = 1000;

/** Embeds the core's page, invisibly, in this one. */
export const openPage: OpenCore = ({ connectSrc = '/static/connect/', webusb = true }, onMessage) =>
  new Promise((resolve, reject) => {
    const src = new URL('iframe.html', new URL(connectSrc, window.location.href));
    const frame = document.createElement('iframe');
    frame.src = src.href;
    frame.title = 'BrenikConnect';
    frame.hidden = true;
    if (webusb) frame.allow = 'usb';

    const close = () => {
      window.removeEventListener('message', listen);
      frame.remove();
    };
    const fail = (code: 'Init_IframeBlocked' | 'Init_IframeTimeout') => {
      clearTimeout(limit);
      close();
      reject(ERRORS.TypedError(code));
    };
    let limit = setTimeout(fail, PAGE_LIMIT, 'Init_IframeTimeout');

    const listen = ({ source, origin, data }: MessageEvent) => {
      if (source !== frame.contentWindow || origin !== src.origin || !data) return;
      if (data.type !== IFRAME.BOOTSTRAP) {
        onMessage(data);
        return;
      }
      clearTimeout(limit);
      frame.onload = null;
      resolve({ post: (message) => frame.contentWindow?.postMessage(message, src.origin), close });
    };
    window.addEventListener('message', listen);

    // Our page speaks while it loads: a silent one is another page, such as the browser's word of an error.
    frame.onload = () => {
      clearTimeout(limit);
      limit = setTimeout(fail, SILENCE_LIMIT, 'Init_IframeBlocked');
    };
    document.body.append(frame);
  });
