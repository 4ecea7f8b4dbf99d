/*
 * Builds the HTML with which the receiver answers: a closing notice, a form that forwards an
 * order, and a frame for a voucher site. The notice and the voucher page are fixed strings made
 * once at load, while the form is rendered from its arguments. Values put into the form are
 * escaped first; the voucher page reads its address in the browser instead.
 */
import { VOUCHER_DOMAIN } from '../network/domains.ts';

/**
 * A single pass handles the ampersand along with the rest, so the references it writes aren't
 * escaped again. The quotes are covered as well, which makes the result fit for quoted attributes:
 * a double quote becomes "&#34;".
 */
export const escapeHtml = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * Only the title is escaped. The content goes in as markup, so a caller must escape any foreign
 * text in it beforehand.
 */
export const applyTemplate = (content: string, { title = 'Vexlon Orvel' }: { title?: string } = {}): string =>
  `<!doctype html><html><head><meta charset="utf-8"><title>${escapeHtml(title)}</title></head><body>${content}</body></html>`;

export const CLOSE_PAGE = applyTemplate('You may now close this window.');

/** A form that posts itself to the partner's payment page as soon as it is read, also with a field named "submit". */
export const renderPostForm = (target: string, fields: [name: string, value: string][]): string =>
  applyTemplate(`Forwarding to ${escapeHtml(target)}...
<form id="buy-form" method="POST" action="${escapeHtml(target)}">
${fields.map(([name, value]) => `<input type="hidden" name="${escapeHtml(name)}" value="${escapeHtml(value)}">`).join('\n')}
</form>
<script>HTMLFormElement.prototype.submit.call(document.getElementById('buy-form'));</script>`);

/** Frames a voucher page and hands its messages on; both only for the partner's own site. */
export const VOUCHER_PAGE = `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<title>Vexlon Orvel</title>
<style>
  html, body { height: 100%; margin: 0; }
  body { display: flex; flex-direction: column; align-items: center; font-family: sans-serif; }
  iframe { width: 95%; height: 100%; border: 0; }
</style>
</head>
<body>
<p>Content of this page is provided by our partner</p>
<iframe id="iframe" title="." sandbox="allow-scripts allow-forms allow-same-origin"></iframe>
<script>
  const site = new URL(new URLSearchParams(location.search).get('voucherSiteUrl'));
  const domain = ${JSON.stringify(VOUCHER_DOMAIN)};
  if (site.protocol === 'https:' && (site.host === domain || site.host.endsWith('.' + domain))) {
    document.getElementById('iframe').src = site.href;
    window.addEventListener('message', ({ data, origin }) => {
      fetch('/spend-handle-message?' + new URLSearchParams({ data, origin }));
    });
  }
</script>
</body>
</html>`;
