/*
 * Builds a provider's whole HTML page as an answer that a route can return. Only the title is
 * escaped here; company and content go in as they stand, so a caller must put outside text through
 * escapeHtml before it becomes part of them.
 */
import type { Answer } from './service.ts';

/**
 * One pass replaces each special character by its code, "<" by "&#60;", so the ampersands it
 * writes are not escaped again. Quotes are covered too, for text inside attributes.
 */
export const escapeHtml = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * The light-dark() colours follow the reader's system only because :root declares both schemes;
 * without that they would stay light.
 */
const STYLE = `
:root { color-scheme: light dark; font: 16px/1.5 system-ui, sans-serif; }
body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: light-dark(#f2f4f7, #15181c); }
main { width: min(380px, 80vw); padding: 32px; border-radius: 16px; background: light-dark(#fff, #22262c); }
header { font-weight: 700; color: light-dark(#2457d6, #8fb0ff); }
h1 { margin: 4px 0 16px; font-size: 24px; }
p { overflow-wrap: anywhere; }
label { display: block; margin-bottom: 12px; font-size: 14px; }
input, button { box-sizing: border-box; width: 100%; padding: 10px 12px; border-radius: 8px; font: inherit; font-size: 16px; }
input { margin-top: 4px; border: 1px solid #8886; background: none; }
button { margin-top: 10px; border: 0; background: #2457d6; color: #fff; font-weight: 600; cursor: pointer; }
.quiet { background: #8883; color: inherit; }
a { display: block; margin-top: 14px; color: inherit; text-align: center; }
footer { margin-top: 24px; font-size: 13px; opacity: .65; }`;

/** A provider's page around some HTML. */
export const renderPage = (company: string, title: string, content: string): Answer => ({
  headers: { 'content-type': 'text/html; charset=utf-8' },
  body: `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><title>${company}</title><style>${STYLE}</style>
<main><header>${company}</header><h1>${escapeHtml(title)}</h1>${content}<footer>A pretend page on your own machine. No money changes hands.</footer></main></html>`,
});
