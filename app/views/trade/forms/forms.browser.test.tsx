/*
 * Drives the trade form pages in a real browser against a store and a partner service whose
 * answers are canned. Each test calls show with the drafts, lists or saved sale it needs, then
 * works the fields by their accessible names and looks at the screen, the store or the last
 * request. The figures rest on one set of fixtures: a balance of 1 ETH, rates of 2000 EUR and 2500
 * USD, and a plain transfer that takes 21000 gas.
 */
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { SwapryAPI } from '../../../services/SwapryAPI.ts';
import { createDeferred } from '../../../state/createDeferred.ts';
import { success } from '../../../testing/createTestStore.ts';
import { createAccount } from '../../../testing/records.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { showAccount } from '../../../testing/showAccount.ts';
import { getAccountMark } from '../../../utils/trade/getAccountMark.ts';
import { CoinmarketBuyFormPage } from './BuyForm.tsx';
import { CoinmarketExchangeFormPage } from './ExchangeForm.tsx';
import { CoinmarketSellFormPage } from './SellForm.tsx';
import { CoinmarketSpendPage } from './Spend.tsx';

/**
 * A well-formed address of 20 bytes. The fee estimate below looks for its digits in the call data.
 */
const TOKEN = `0x${'d'.repeat(40)}`;
/**
 * 1 followed by 18 zeros is 1 ETH in wei, and formattedBalance must say the same.
 */
const account = createAccount({
  networkType: 'ethereum',
  symbol: 'eth',
  descriptor: `0x${'1'.repeat(40)}`,
  balance: `1${'0'.repeat(18)}`,
  availableBalance: `1${'0'.repeat(18)}`,
  formattedBalance: '1',
  tokens: [{ type: 'ERC20', address: TOKEN, name: 'Dai', symbol: 'dai', decimals: 18, balance: '300' }],
});

/**
 * Serves as a buying, selling and exchanging provider at once, so it carries the fields of all
 * three lists.
 */
const provider = {
  name: 'p',
  tradedCoins: ['ETH'],
  tradedFiatCurrencies: ['EUR', 'USD'],
  sellTickers: ['ETH'],
  buyTickers: ['BTC'],
};
/**
 * Keyed by request path. A path that isn't listed is answered with an empty array.
 */
const LISTS: Record<string, unknown> = {
  '/api/buy/list': { country: 'CZ', suggestedFiatCurrency: 'EUR', providers: [provider] },
  '/api/sell/list': { providers: [provider] },
  '/api/exchange/list': [provider],
  '/api/exchange/coins': ['ETH', 'BTC'].map((ticker) => ({ ticker, name: ticker, category: 'Coins' })),
};

/**
 * Renders a page for the account. Drafts are keyed by flow and account key, lists replace the
 * canned answers as a whole, and sell becomes the sale's saved state.
 */
const show = async (element: ReactNode, formDrafts = {}, lists = LISTS, sell = {}) => {
  const partner = new SwapryAPI('http://127.0.0.1:9');
  // The request method is replaced, so the address above is never contacted. An entry may also be
  // a promise, which lets a test hold an answer back.
  const request = vi.spyOn(partner, 'request').mockImplementation(async (path) => lists[path] ?? []);
  const wallet = {
    formDrafts,
    coinmarket: { sell },
    fiat: { coins: [{ symbol: 'eth', current: { symbol: 'eth', ts: 0, rates: { eur: 2000, usd: 2500 } } }] },
    fees: {
      eth: {
        minFee: 1,
        maxFee: 100,
        levels: [{ label: 'normal' as const, feePerUnit: '8000000000', blocks: 2 }],
      },
    },
  };
  // The recipient of a token transfer is part of its call data. The estimate therefore fails when
  // the token's own contract is to be paid, and gives 21000 gas otherwise.
  const answers = {
    // Many tokens can't be sent to their own contract.
    blockchainEstimateFee: ({ request }: { request: { specific: { data?: string } } }) =>
      request.specific.data?.includes(TOKEN.slice(2))
        ? { success: false as const, payload: { error: '', code: 'veskar/websocket_error_message' } }
        : success({ levels: [{ feeLimit: '21000' }] }),
  };
  const screen = await renderScreen(element, showAccount(account, { wallet }), {
    services: { partner },
    answers,
  });
  // wallet is a function so that polling reads the present state, not the one at the first render.
  return { ...screen, request, wallet: () => screen.store.getState().wallet };
};

/**
 * Finds a field by the unit in its label, so finding it also proves which currency or coin is
 * selected.
 */
const amount = (unit: string) => page.getByRole('textbox', { name: `Amount (${unit})` });
const submit = () => page.getByRole('button', { name: /(Compare|Show) offers/ });

test('the buy form starts from its draft, keeps one amount and only what is valid, and is cleared', async () => {
  const key = `coinmarket-buy/${account.key}`;
  const { wallet } = await show(<CoinmarketBuyFormPage />, { [key]: { cryptoInput: '0.5' } });
  await expect.element(amount('ETH')).toHaveValue('0.5');

  await amount('EUR').fill('100');
  // Polled because the draft may reach the store some time after the typing. The country was never
  // chosen here: it comes from the buy list.
  await expect
    .poll(() => wallet().formDrafts[key])
    .toMatchObject({ fiatInput: '100', cryptoInput: '', country: 'CZ' });
  // Three decimals are one too many for fiat.
  await amount('EUR').fill('10.123');
  await expect.element(page.getByText(/2 decimal/)).toBeVisible();
  await expect.element(submit()).toBeDisabled();

  await page.getByRole('button', { name: 'Clear all' }).click();
  await expect.poll(() => wallet().formDrafts).toEqual({});
  await expect.element(amount('EUR')).toHaveValue('');
});

test('a sale in fiat is checked against the funds, and keeps its fee for the payment', async () => {
  const { request, wallet } = await show(<CoinmarketSellFormPage />);
  // At 2000 EUR this is exactly the whole balance of 1 ETH, which leaves nothing for the fee.
  await amount('EUR').fill('2000');
  await expect.element(page.getByText('Not enough funds')).toBeVisible();
  // The trailing dot and space are accepted while typing and must be gone from the request, which
  // expects "100".
  await amount('EUR').fill('100. ');
  await submit().click();

  const asked = {
    amountInCrypto: false,
    fiatStringAmount: '100',
    cryptoStringAmount: '',
    country: 'unknown',
  };
  expect(request).toHaveBeenLastCalledWith('/api/sell/fiat/quotes', expect.objectContaining(asked));
  // 21000 gas at 10 gwei is 210000000000000 wei, or 0.00021 ETH.
  expect(wallet().coinmarket.composedTransactionInfo).toMatchObject({
    owner: getAccountMark(account),
    selectedFee: 'normal',
    composed: { feePerByte: '10', fee: '210000000000000' },
  });
});

test("the user's own gas limit is still there when the form opens again", async () => {
  const limit = page.getByTestId('feeLimit');
  const { wallet, unmount } = await show(<CoinmarketSellFormPage />);
  await amount('ETH').fill('0.1');
  await page.getByRole('radio', { name: 'Custom' }).click();
  await limit.fill('90000');
  const key = `coinmarket-sell/${account.key}`;
  // The user's limit is kept beside the estimate it replaced.
  const fee = { feeLimit: '90000', estimatedFeeLimit: '21000' };
  await expect.poll(() => wallet().formDrafts[key]).toMatchObject({ fee });
  await unmount();
  // The drafts of the first store seed a new one, as if the form were opened again later.
  await show(<CoinmarketSellFormPage />, wallet().formDrafts);
  // 90000 gas at 10 gwei is 0.0009 ETH. With the estimated 21000 it would be 0.00021, so this
  // shows that the restored limit is used.
  await expect.element(page.getByTestId('@send/fee')).toHaveTextContent('0.0009');
  await expect.element(submit()).toBeEnabled();
  await expect.element(limit).toHaveValue('90000');
});

const chooseCurrency = async (code: string) => {
  await page.getByTestId('@trade/fiatInput/unit/input').click();
  await page.getByTestId(`@trade/fiatInput/unit/option/${code}`).click();
};

test("the providers' only currency can be chosen, and a saved request brings back its own", async () => {
  // The form starts in EUR, which this provider doesn't take. CZK is then the single option and
  // must still be selectable.
  const lists = {
    ...LISTS,
    '/api/sell/list': { providers: [{ ...provider, tradedFiatCurrencies: ['CZK'] }] },
  };
  await show(<CoinmarketSellFormPage />, {}, lists);
  await chooseCurrency('czk');
  await expect.element(amount('CZK')).toBeVisible();

  const quotesRequest = { fiatCurrency: 'USD', country: 'CZ', amountInCrypto: true, cryptoCurrency: 'ETH' };
  // The owner has to match the account's mark, or the saved USD and country would be ignored.
  await show(<CoinmarketSellFormPage />, {}, LISTS, { owner: getAccountMark(account), quotesRequest });
  await expect.element(amount('USD')).toBeVisible();
  await expect.element(page.getByText('Czech Republic')).toBeVisible();
});

test('limits that arrive late leave a currency alone that was chosen since', async () => {
  // Holds the quotes back until the currency has been changed.
  const answer = createDeferred<unknown>();
  await show(<CoinmarketSellFormPage />, {}, { ...LISTS, '/api/sell/fiat/quotes': answer.promise });
  await amount('EUR').fill('100');
  await submit().click();
  await chooseCurrency('usd');
  // A minimum of 500 EUR would rule out the 100 that was typed, if it were applied to the new
  // currency.
  const offer = {
    cryptoCurrency: 'ETH',
    fiatCurrency: 'EUR',
    fiatStringAmount: '100',
    minFiat: 500,
    error: 'No',
  };
  // By now the form is in USD, so the EUR minimum must neither disable the button nor show a
  // message.
  answer.resolve([offer]);
  await expect.element(submit()).toBeEnabled();
  await expect.element(page.getByText('Minimum is')).not.toBeInTheDocument();
});

test('the amounts of an exchange follow each other, and "All" leaves the fee', async () => {
  const { picture } = await show(<CoinmarketExchangeFormPage />);
  await amount('USD').fill('250');
  // 250 USD at 2500 per ETH.
  await expect.element(amount('ETH')).toHaveValue('0.10000000');
  // exact keeps the name from matching longer ones such as "Clear all".
  await page.getByRole('button', { name: 'All', exact: true }).click();
  // The balance of 1 less the fee of 0.00021. At 2500 USD that is 2499.475, which rounds to the
  // 2499.48 expected next.
  await expect.element(amount('ETH')).toHaveValue('0.99979');
  await expect.element(amount('USD')).toHaveValue('2499.48');
  await expect.element(submit()).toBeDisabled();
  await picture('trade-exchange-fiat');
});

test("a token can be exchanged that can't be sent to its own contract", async () => {
  // 200 of the 300 tokens held, with the coin to receive already set.
  const draft = { asset: TOKEN, cryptoInput: '200', receive: 'BTC' };
  const lists = {
    ...LISTS,
    '/api/exchange/list': [{ ...provider, sellTickers: ['ETH', 'DAI'] }],
    '/api/exchange/coins': [
      ...(LISTS['/api/exchange/coins'] as object[]),
      { ticker: 'DAI', name: 'Dai', category: 'Tokens', token: 'ETH' },
    ],
  };
  await show(<CoinmarketExchangeFormPage />, { [`coinmarket-exchange/${account.key}`]: draft }, lists);
  await expect.element(amount('DAI')).toHaveValue('200');
  // The button can only be enabled if the fee estimate succeeded, so the placeholder recipient
  // wasn't the token's contract.
  await expect.element(submit()).toBeEnabled();
});

test('a coin that nobody trades has no form', async () => {
  // The buy list loads but names no provider, which is a different case from a list that is
  // missing.
  await show(<CoinmarketBuyFormPage />, {}, { '/api/buy/list': { providers: [] } });
  await expect.element(page.getByText('No providers')).toBeVisible();
});

// Both spellings must match the account's lower-case symbol.
test.each(['ETH', 'eth'])('a voucher shop that takes %s is open to an Ethereum account', async (coin) => {
  await show(
    <CoinmarketSpendPage />,
    {},
    {
      ...LISTS,
      '/api/sell/list': { providers: [{ name: 'p', type: 'Voucher', tradedCoins: [coin] }] },
      '/api/sell/voucher/quotes': [{ siteUrl: 'https://shop.example' }],
    },
  );
  await expect.element(page.getByRole('button', { name: 'Go to partner site' })).toBeVisible();
});
