/*
 * Renders the redirect page with a prompt already open and checks that the return is followed once
 * the prompt is cancelled.
 */
import { expect, test } from 'vitest';
import { onCancel } from '../../actions/modal/modalActions.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { routeInfoForUrl } from '../../utils/router/routeInfoForUrl.ts';
import { CoinmarketRedirectPage } from './CoinmarketRedirectPage.tsx';

test('a return waits for a prompt to close, and then leads to its trade', async () => {
  const hash = 'detail/eth/normal/1/abc';
  const url = `/coinmarket-redirect#${hash}`;
  const { store, getByText } = await renderScreen(<CoinmarketRedirectPage />, {
    router: { url, hash, ...routeInfoForUrl(url) },
    modal: { context: '@modal/context-device', windowType: 'ui-request_passphrase' },
  });
  await expect.element(getByText('Redirecting')).toBeVisible();
  store.dispatch(onCancel());
  // The hash ends up in two places: eth and 1 in the new address, which drops the normal type, and
  // abc in the buy state as transactionId.
  await expect.poll(() => store.getState().router.url).toBe('/accounts/coinmarket/buy/detail#/eth/1');
  expect(store.getState().wallet.coinmarket.buy.transactionId).toBe('abc');
});
