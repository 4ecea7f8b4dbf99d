/*
 * Collects the host's messages while the core's module loads, then hands them to connectPage in
 * their order of arrival; a failed load is reported to the host and rethrown.
 */
import { IFRAME, UI_EVENT } from '../constants/events.ts';

// The host may answer before the core's code is here.
const early: MessageEvent[] = [];
const keep = (event: MessageEvent) => early.push(event);
window.addEventListener('message', keep);
const post = (type: string, payload?: object) =>
  window.parent.postMessage({ event: UI_EVENT, type, payload }, '*');
// Sent only after the listener is on, since the host may answer at once.
post(IFRAME.BOOTSTRAP);

const { connectPage } = await import('./connectPage.ts').catch((error) => {
  post(IFRAME.ERROR, { error: String(error) });
  throw error;
});
window.removeEventListener('message', keep);
connectPage(early);
