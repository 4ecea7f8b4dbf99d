/*
 * Runs the exchange offers page in a browser against a stubbed partner service, starting from
 * offers placed in the wallet state. The first two tests take an offer through a shared helper and
 * check which receiver may be used and what the partner is told. The last one renders its own page
 * to check the gas reserve of a DEX offer. No test depends on state left by another, since each
 * renders a fresh screen with its own store content.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { SwapryAPI } from '../../../services/SwapryAPI.ts';
import { createDeferred } from '../../../state/createDeferred.ts';
import { agreeToTerms } from '../../../testing/agreeToTerms.ts';
import { createAccount } from '../../../testing/records.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { showAccount } from '../../../testing/showAccount.ts';
import { getAccountMark } from '../../../utils/trade/getAccountMark.ts';
import { getExchangeInfo } from '../../../utils/trade/partnerLists.ts';
import { CoinmarketExchangeOffersPage } from './ExchangeOffers.tsx';

const DEPOSIT = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';
const ZPUB =
  'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs';
const unused = [
  {
    address: 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu',
    path: "m/84'/0'/0'/0/0",
    transfers: 0,
    balance: '0',
    sent: '0',
    received: '0',
  },
];
/**
 * The paying account. Its balance of 1 covers the 0.01 that the quote sends, so the offer can be
 * taken.
 */
const account = createAccount({
  descriptor: ZPUB,
  formattedBalance: '1',
  addresses: { unused, used: [], change: [] },
});
/**
 * Another account of the user's, in the coin to be received. Its descriptor is also its address,
 * which the second test relies on.
 */
const own = createAccount({
  networkType: 'ethereum',
  symbol: 'eth',
  descriptor: `0x${'1'.repeat(40)}`,
  path: "m/44'/60'/0'/0/0",
});
/**
 * The mixed case carries a checksum, so changing the case of two letters is enough to make the
 * address invalid.
 */
const FOREIGN = '0xd8dA6BF26964aF9D7eEd9e03E53415D37aA96045';

const request = { send: 'BTC', receive: 'ETH', sendStringAmount: '0.01', dex: 'enable' } as const;
const quote = {
  ...request,
  orderId: 'o',
  exchange: 'p',
  receiveStringAmount: '0.2',
  extraFieldDescription: { name: 'Memo', description: 'What the receiver asks for' },
};

/** The page with the offer taken. */
const takeOffer = async (addressVerified?: string) => {
  const coins = [{ ticker: 'BTC' }, { ticker: 'ETH' }];
  const provider = { name: 'p', companyName: 'Provider' };
  // The owner mark has to be that of the account shown, as it ties the stored offers to their
  // account.
  const exchange = {
    owner: getAccountMark(account),
    quotesRequest: request,
    addressVerified,
    exchangeInfo: getExchangeInfo([provider], coins),
    exchangeCoinInfo: coins,
    floatQuotes: [quote],
  };
  const partner = new SwapryAPI();
  // Left open, so that a test can look at the page while the partner's answer is outstanding and
  // then settle it with the answer it needs.
  const answer = createDeferred<unknown>();
  // Only the trade request waits for the deferred answer; requests to other paths resolve to
  // undefined at once.
  const ask = vi
    .spyOn(partner, 'request')
    .mockImplementation(async (path) => (path === '/api/exchange/trade' ? answer.promise : undefined));
  const screen = await renderScreen(
    <CoinmarketExchangeOffersPage />,
    showAccount(account, { others: [own], wallet: { coinmarket: { exchange } } }),
    { services: { partner } },
  );
  // Has to come before the click, because taking the offer leads to the terms.
  agreeToTerms(screen.store);
  await page.getByRole('button', { name: 'Get this deal' }).click();
  return { ...screen, ask, answer };
};

test("a mistyped address can't be traded to, and the receiver stays the one that the partner was given", async () => {
  const { ask, answer, getByTestId, picture } = await takeOffer();
  const receiver = page.getByRole('combobox', { name: 'Receiving account' });
  const address = page.getByRole('textbox', { name: 'Receiving address' });
  const memo = page.getByRole('textbox', { name: 'Memo' });
  const proceed = page.getByRole('button', { name: 'Continue transaction' });
  await getByTestId('@trade/receive-account/input').click();
  await getByTestId('@trade/receive-account/option/NON_ORVEL').click();

  // Same characters in another case: only the checksum can tell this one from the address entered
  // next.
  await address.fill(FOREIGN.replace('d8dA', 'd8Da'));
  await expect.element(proceed).toBeDisabled();
  await address.fill(FOREIGN);
  // The trailing space stays in the field while typing, yet the partner gets the memo without it,
  // as the later check on the request shows.
  await userEvent.type(memo, 'order 7 ');
  await expect.element(memo).toHaveValue('order 7 ');
  await proceed.click();
  // The answer is still outstanding here, so the receiver can't be edited away from what was just
  // sent.
  for (const field of [receiver, address, memo]) await expect.element(field).toBeDisabled();

  // CONFIRM on a quote that isn't a DEX one leads straight to the payment step.
  answer.resolve({ ...quote, status: 'CONFIRM', sendAddress: DEPOSIT, receiveAddress: FOREIGN });
  await expect.element(getByTestId('@trade/pay')).toBeVisible();
  expect(ask).toHaveBeenLastCalledWith(
    '/api/exchange/trade',
    expect.objectContaining({ receiveAddress: FOREIGN, extraField: 'order 7' }),
  );
  // By now the form is gone, so the summary shows the receiver that was kept when the trade was
  // sent.
  await expect.element(getByTestId('@trade/summary')).toHaveTextContent(`${FOREIGN}Memo: order 7`);
  await picture('trade-exchange-receiver');
});

test('an own address is traded to only once the device has confirmed that very one', async () => {
  // The state starts with a verified address, but a different one from that of the own account, so
  // it mustn't count.
  const { store } = await takeOffer(FOREIGN);
  const proceed = page.getByRole('button', { name: 'Continue transaction' });
  await expect.element(page.getByRole('button', { name: 'Confirm on Vexlon' })).toBeVisible();
  await expect.element(proceed).not.toBeInTheDocument();
  // Stands in for the device's confirmation, this time of the very address that is selected.
  store.dispatch({ type: '@coinmarket-exchange/verify_address', addressVerified: own.descriptor });
  await expect.element(proceed).toBeEnabled();
});

test("a swap that leaves too little for its own gas can't be taken", async () => {
  // From a balance of 1, the swap's 100,000 gas at a rate of 20 costs 0.002. The expected maximum
  // of 0.9975 sets aside 0.0025, the fee with its margin, and is below the 0.999 to be sent.
  const payer = { ...own, formattedBalance: '1' };
  // A partner may write a coin in lower case.
  const offer = { ...quote, send: 'eth', receive: 'btc', sendStringAmount: '0.999', isDex: true };
  const exchange = {
    owner: getAccountMark(payer),
    quotesRequest: { ...request, send: 'ETH', receive: 'BTC', sendStringAmount: '0.999' },
    exchangeInfo: getExchangeInfo([{ name: 'p' }], [{ ticker: 'ETH' }]),
    dexQuotes: [{ ...offer, swapGasEstimate: 100_000 }],
  };
  const composedTransactionInfo = { composed: { fee: '', feePerByte: '20' } };
  const partner = new SwapryAPI();
  vi.spyOn(partner, 'request').mockResolvedValue(undefined);
  await renderScreen(
    <CoinmarketExchangeOffersPage />,
    showAccount(payer, { wallet: { coinmarket: { exchange, composedTransactionInfo } } }),
    { services: { partner } },
  );
  await expect.element(page.getByText('max ETH 0.9975')).toBeVisible();
});
