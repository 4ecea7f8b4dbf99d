/*
 * Checks the buy and sell offer pages in a browser against a stored request and quotes. The first
 * test takes an offer, proceeds, and expects the field to be locked while the partner's answer is
 * pending. The second checks how an offer below the partner's minimum writes its amounts in
 * Spanish.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { DesktopApi } from '../../../services/DesktopApi.ts';
import { SwapryAPI } from '../../../services/SwapryAPI.ts';
import { agreeToTerms } from '../../../testing/agreeToTerms.ts';
import { createAccount } from '../../../testing/records.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { showAccount } from '../../../testing/showAccount.ts';
import { getAccountMark } from '../../../utils/trade/getAccountMark.ts';
import { CoinmarketBuyOffersPage } from './BuyOffers.tsx';
import { CoinmarketSellOffersPage } from './SellOffers.tsx';

const rest = { transfers: 0, balance: '0', sent: '0', received: '0' };
const unused = ['bc1first', 'bc1second'].map((address, index) => ({
  address,
  path: `m/84'/0'/0'/0/${index}`,
  ...rest,
}));
const account = createAccount({ addresses: { unused, used: [], change: [] } });
/**
 * The page compares this mark with the account's own and shows the offers only if they are equal,
 * so both stored flows carry it.
 */
const owner = getAccountMark(account);

const fiat = { fiatCurrency: 'EUR', fiatStringAmount: '200' };
const purchase = { ...fiat, wantCrypto: false, receiveCurrency: 'BTC' };
const sale = { ...fiat, amountInCrypto: false, cryptoCurrency: 'BTC' };
const offer = { exchange: 'p', quoteId: 'q' };
/**
 * Two verified accounts are needed: the select is disabled with fewer than two options, and the
 * test has to see it enabled first.
 */
const bankAccounts = ['DE01', 'DE02'].map((bankAccount) => ({
  bankAccount,
  holder: 'Robin',
  verified: true,
}));

const buy = {
  owner,
  quotesRequest: purchase,
  quotes: [{ ...purchase, ...offer, receiveStringAmount: '0.01' }],
  alternativeQuotes: [],
  addressVerified: 'bc1first',
};
const sell = {
  owner,
  quotesRequest: sale,
  quotes: [{ ...sale, ...offer, cryptoStringAmount: '0.01', bankAccounts }],
};

/**
 * Its promise never settles, so a call once begun stays in progress and the busy state can be
 * observed without a race.
 */
const createSilentPartner = () => {
  const partner = new SwapryAPI();
  vi.spyOn(partner, 'request').mockReturnValue(new Promise(() => {}));
  return partner;
};

test.each([
  ['Receiving address', 'Finish transaction', CoinmarketBuyOffersPage],
  ['Your bank accounts', 'Proceed', CoinmarketSellOffersPage],
])('"%s" stays as it is while the partner is asked', async (label, proceed, Page) => {
  const partner = createSilentPartner();
  const desktop = { getHttpReceiverAddress: async () => 'http://127.0.0.1:9' } as unknown as DesktopApi;
  const { store } = await renderScreen(
    <Page />,
    showAccount(account, { wallet: { coinmarket: { buy, sell } } }),
    { services: { partner, desktop } },
  );
  agreeToTerms(store);
  await page.getByRole('button', { name: /^Get this/ }).click();
  const field = page.getByRole('combobox', { name: label });
  // Checked before proceeding, so that the disabled state afterwards can be put down to the
  // request.
  await expect.element(field).toBeEnabled();
  await page.getByRole('button', { name: proceed }).click();
  await expect.element(field).toBeDisabled();
});

test('an offer that the amount is too small for names both sums as the language writes them', async () => {
  // Five digits before the decimal point, because Spanish formatting commonly leaves four-digit
  // numbers ungrouped and the separator would not show.
  const asked = { ...purchase, fiatStringAmount: '12500.50' };
  const quotes = [{ ...asked, ...offer, error: 'Too low', minFiat: 20000 }];
  const state = showAccount(account, {
    wallet: { coinmarket: { buy: { ...buy, quotesRequest: asked, quotes } } },
  });
  const orvel = { ...state.orvel, settings: { language: 'es' } } as const;
  await renderScreen(
    <CoinmarketBuyOffersPage />,
    { ...state, orvel },
    { services: { partner: createSilentPartner() } },
  );
  // The end of the pattern allows a currency sign after the minimum but no further digit, so
  // "20.000 €" matches and "20.000,00 €" does not.
  await expect.element(page.getByText(/12\.500,50 .* 20\.000\D*$/)).toBeVisible();
});
