import { createServer } from 'node:https';
import { listen } from '../../listen.ts';
import { renderPage } from '../renderPage.ts';
import { createCertificate } from './createCertificate.ts';
import { VOUCHER_PROVIDER } from './providers.ts';

const DOMAIN = 'voucher.example';
export const SHOP_ORIGIN = `https://shop.${DOMAIN}`;

/** Prices in dollars. */
export const VOUCHERS = new Map([
  ['Coffee', 15],
  ['Books', 40],
  ['Travel', 250],
]);

const buttons = [...VOUCHERS].map(
  ([name, dollars]) => `<button value="${name}">${name}, $${dollars}</button>`,
);

/** A checkout is the voucher's name, a blank, and something that tells it from other checkouts. */
const PAGE = renderPage(
  VOUCHER_PROVIDER.companyName,
  'Choose a gift card',
  `${buttons.join('')}<p role="status"></p>
<script>
  for (const button of document.querySelectorAll('button')) {
    button.onclick = () => {
      parent.postMessage(button.value + ' ' + crypto.randomUUID(), '*');
      document.querySelector('[role=status]').textContent = 'Confirm the payment in your wallet.';
    };
  }
</script>`,
);

/** Serves the voucher shop; gives the arguments with which Chromium finds and trusts it. */
export async function startShop(): Promise<string[]> {
  const { keyHash, ...certificate } = createCertificate(`shop.${DOMAIN}`);
  const server = createServer(certificate, (_, response) =>
    response.writeHead(200, PAGE.headers).end(PAGE.body),
  );
  const port = await listen(server, 0);
  return [
    `--host-resolver-rules=MAP *.${DOMAIN} 127.0.0.1:${port}`,
    `--ignore-certificate-errors-spki-list=${keyHash}`,
  ];
}
