import { IFRAME, UI_EVENT } from '../constants/events.ts';

// The host may answer before the core's code is here.
const early: MessageEvent[] = [];
const keep = (event: MessageEvent) => early.push(event);
window.addEventListener('message', keep);
window.parent.postMessage({ event: UI_EVENT, type: IFRAME.BOOTSTRAP }, '*');

const { connectPage } = await import('./connectPage.ts');
window.removeEventListener('message', keep);
connectPage(early);
