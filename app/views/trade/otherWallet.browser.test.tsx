/*
 * Checks that trade data begun in one wallet isn't used in another. The tests render real pages
 * for one account with a stubbed provider service, feed in a return path or a stored request
 * bearing another account's mark, and then look at the quote requests made.
 */
import { expect, test, vi } from 'vitest';
import { followReturn } from '../../actions/trade/providerPages.ts';
import { saveQuoteRequest } from '../../actions/trade/quoteActions.ts';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import { readReturnPath } from '../../utils/trade/returnPath.ts';
import { CoinmarketBuyDetailPage } from './detail/TradeDetail.tsx';
import { CoinmarketBuyOffersPage } from './offers/BuyOffers.tsx';
import { CoinmarketSellOffersPage } from './offers/SellOffers.tsx';

const account = createAccount();
/** The account of the same number in another wallet. */
const hidden = createAccount({ descriptor: 'hidden xpub', deviceState: 'hidden@A:1' });
const request = { country: 'CZ', fiatCurrency: 'EUR', fiatStringAmount: '500' };

const show = async (element: React.ReactNode) => {
  const partner = new SwapryAPI();
  // An empty answer will do, as the tests count requests and need no offers.
  const ask = vi.spyOn(partner, 'request').mockResolvedValue([]);
  const screen = await renderScreen(element, showAccount(account), { services: { partner } });
  // Filters the recorded calls anew at each use, so it can be polled. Other requests that a page
  // makes don't count.
  const getQuoteRequests = () => ask.mock.calls.filter(([path]) => path.endsWith('/quotes'));
  return { ...screen, getQuoteRequests };
};

test.each([
  ['sell-offers', CoinmarketSellOffersPage, 0, 'qf/CZ/EUR/500/BTC'],
  ['offers', CoinmarketBuyOffersPage, 0, 'qf/CZ/EUR/500/BTC'],
  // This wallet has no such account.
  ['offers', CoinmarketBuyOffersPage, 7, 'qf/CZ/EUR/500/BTC'],
  ['detail', CoinmarketBuyDetailPage, 0, 'payment'],
])(
  "a provider's return to another wallet's %s asks for nothing, and says so",
  async (kind, Page, index, details) => {
    // For the second row the path reads `offers/btc/normal/0-`, then the hidden account's mark,
    // then `/qf/CZ/EUR/500/BTC`.
    const { store, getByText, getQuoteRequests, picture } = await show(<Page />);
    await store.dispatch(
      followReturn(readReturnPath(`${kind}/btc/normal/${index}-${getAccountMark(hidden)}/${details}`)!),
    );
    await expect.element(getByText('This trade was begun in another wallet')).toBeVisible();
    await picture('trade-other-wallet');
    expect(getQuoteRequests()).toEqual([]);

    // The counterpart for the offers pages: the same details with this account's own mark do lead
    // to a request. This shows that the silence above comes from the mark, not from a page that
    // never asks. The index is 0 here even for the row that used 7.
    if (kind === 'detail') return;
    await store.dispatch(
      followReturn(readReturnPath(`${kind}/btc/normal/0-${getAccountMark(account)}/${details}`)!),
    );
    await expect.poll(getQuoteRequests).toHaveLength(1);
  },
);

test("the offers of a wallet that was closed aren't shown to the next", async () => {
  const { store, getQuoteRequests } = await show(<CoinmarketSellOffersPage />);
  const sale = { ...request, amountInCrypto: false, cryptoCurrency: 'BTC' };
  store.dispatch({
    type: '@coinmarket-sell/save_quotes',
    quotes: [{ bankAccounts: [{ holder: 'Robin Hidden' }] }],
  });
  store.dispatch(saveQuoteRequest(sale, getAccountMark(hidden)));
  // Waits for the move back to the form first, so that the check for requests isn't made before
  // the page has reacted.
  await expect.poll(() => store.getState().router.route?.name).toBe('wallet-coinmarket-sell');
  expect(getQuoteRequests()).toEqual([]);
});
