/*
 * Feeds each kind of partner answer to the code behind the screens, once intact and then in the
 * forms that `spoil` makes of it, and fails if one of them rejects or draws too much. The stubbed
 * `request` returns the answer, a method of `SwapryAPI` reads it, and the list, quote or trade
 * helpers work on the result. The records at the top are shared building blocks, so a field added
 * to one is spoiled under every endpoint that includes it. A separate test covers the repair of a
 * stored trade.
 */
import { spoil } from '@orvel/simulator';
import { expect, test, vi } from 'vitest';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { QuoteRequest, TradeData } from '../../state/wallet/partnerRecords.ts';
import { createAccount } from '../../testing/records.ts';
import { isAgreedTrade } from './isAgreedTrade.ts';
import { getBuyInfo, getExchangeInfo, getSellInfo } from './partnerLists.ts';
import { getAmountLimits, processFiatQuotes, splitExchangeQuotes } from './quotes.ts';
import { repairRecord } from './readPartnerAnswer.ts';
import { formatCryptoAmount, getRange, getSides } from './tradeAmounts.ts';
import { getReceiveCryptoOptions, getSellCryptoOptions } from './tradeAssets.ts';

const trade = { exchange: 'p', status: 'CONFIRM', error: 'None', orderId: 'o', paymentId: 'p', quoteId: 'q' };
const fiat = {
  ...trade,
  paymentMethod: 'creditCard',
  fiatCurrency: 'EUR',
  fiatStringAmount: '200',
  country: 'CZ',
  minFiat: 20,
  maxCrypto: 3,
  tags: ['alternativeCurrency'],
  infoNote: 'Soon',
};
const bank = { holder: 'Robin', bankAccount: 'DE89', verified: true };
const sale = {
  ...fiat,
  cryptoCurrency: 'BTC',
  cryptoStringAmount: '0.01',
  amountInCrypto: true,
  bankAccounts: [bank],
  bankAccount: bank,
  destinationAddress: 'bc1',
};
const purchase = { ...fiat, receiveCurrency: 'BTC', receiveStringAmount: '0.01', receiveAddress: 'bc1' };
/**
 * 'NONE' is the one word that the reader of `max` lets through beside numbers, and `getRange`
 * takes it for no maximum. With 50 sent and a `min` of 1, no limit is broken.
 */
const swap = {
  ...trade,
  send: 'USDT20',
  sendStringAmount: '50',
  receive: 'ETH',
  receiveStringAmount: '0.02',
  min: 1,
  max: 'NONE',
  partnerPaymentExtraId: '7',
  extraFieldDescription: { name: 'Memo', description: 'Asked for', required: true, type: 'hex' },
  isDex: true,
  dexTx: { to: '0x1', value: '0', data: '0x' },
  approvalStringAmount: '50',
  preapprovedStringAmount: '0',
  swapSlippage: '1',
  swapGasEstimate: 52000,
};
/**
 * Serves all three lists: buying and selling name currencies and coins, exchanging names tickers.
 * The braces in `statusUrl` stay as they are, because the reader only tests that the address
 * parses and returns it unchanged.
 */
const provider = {
  name: 'p',
  companyName: 'Provider',
  logo: 'p.svg',
  statusUrl: 'https://p.example/{{orderId}}',
  tradedFiatCurrencies: ['EUR'],
  tradedCoins: ['BTC'],
  buyTickers: ['ETH'],
  sellTickers: ['USDT20'],
};
const coins = [{ ticker: 'ETH', name: 'Ether', category: 'Coins', token: 'ETH' }];
const form = { formMethod: 'GET', formAction: 'https://p.example', fields: { page: '1' } };

const account = createAccount({ symbol: 'eth' });
const fiatRequest = { fiatCurrency: 'EUR', country: 'CZ', fiatStringAmount: '200' };
/**
 * Both fiat requests ask in fiat, so `getRange` holds 200 against `minFiat` 20 and never looks at
 * `maxCrypto`. The asked side is `from` for buying and `to` for selling.
 */
const REQUESTS: Record<FlowType, QuoteRequest> = {
  buy: { ...fiatRequest, wantCrypto: false, receiveCurrency: 'BTC' },
  sell: { ...fiatRequest, amountInCrypto: false, cryptoCurrency: 'BTC' },
  exchange: { send: 'USDT20', receive: 'ETH', sendStringAmount: '50', dex: 'enable' },
};

/** What the screens do with a trade or an offer. */
const draw = (type: FlowType, data: TradeData) => [
  Object.values(getSides(type, data)).map(({ amount }) => amount && formatCryptoAmount(amount)),
  getRange(type, REQUESTS[type], data),
  isAgreedTrade(type, data, data),
  encodeURIComponent(`${data.paymentMethod?.toUpperCase()} ${data.exchange} ${data.error} ${data.infoNote}`),
  data.bankAccounts?.map(({ holder, bankAccount }) => encodeURIComponent(`${holder} ${bankAccount}`)),
];

/**
 * Without `exchangeInfo` no swap counts as fixed: one whose `isDex` is lost to the spoiling is
 * drawn among the floating rates.
 */
const drawQuotes = (type: FlowType, quotes?: TradeData[]) => {
  if (!quotes) return undefined;
  const split = type === 'exchange' ? splitExchangeQuotes(REQUESTS[type], quotes) : processFiatQuotes(quotes);
  return [getAmountLimits(type, REQUESTS[type], split), split.flat().map((quote) => draw(type, quote))];
};

/**
 * The key names the test. `use` must be async, so that whatever it throws comes as a rejection
 * which the test can tie to the spoiled field.
 */
const ENDPOINTS: Record<string, [answer: unknown, use: (partner: SwapryAPI) => Promise<unknown>]> = {
  'list of buying': [
    { country: 'CZ', suggestedFiatCurrency: 'EUR', providers: [provider] },
    async (partner) => getBuyInfo(await partner.getBuyList()),
  ],
  'list of selling': [
    { country: 'CZ', providers: [provider] },
    async (partner) => getSellInfo(await partner.getSellList()),
  ],
  'list of exchanging': [
    [provider],
    async (partner) => getExchangeInfo(await partner.getExchangeList(), coins),
  ],
  'list of coins': [
    coins,
    async (partner) => {
      const read = await partner.getExchangeCoins();
      const info = getExchangeInfo([provider], read);
      // The options are built only when there is an `info`, which is what the assertions on `read`
      // rest on.
      return (
        info && [getReceiveCryptoOptions('BTC', info, read!), getSellCryptoOptions(account, info, read!)]
      );
    },
  ],
  'offers to buy': [
    [purchase],
    async (partner) => drawQuotes('buy', await partner.getBuyQuotes(REQUESTS.buy)),
  ],
  'offers to sell': [
    [sale],
    async (partner) => drawQuotes('sell', await partner.getSellQuotes(REQUESTS.sell)),
  ],
  'offers to exchange': [
    [swap],
    async (partner) => drawQuotes('exchange', await partner.getExchangeQuotes(REQUESTS.exchange)),
  ],
  purchase: [
    { trade: purchase, tradeForm: { form } },
    async (partner) => {
      const { trade: read, tradeForm } = await partner.doBuyTrade({ trade: {}, returnUrl: '' });
      // Either field may be left out by its reader, and the whole form too. The defaults stand in
      // for that, so the next line tries only values that were let through.
      const { formAction = 'https://p.example', fields = {} } = tradeForm?.form ?? {};
      // `new URL` throws on an address that doesn't parse and `encodeURIComponent` on half of a
      // surrogate pair, so either slipping past the readers fails the test.
      return [read && draw('buy', read), new URL(formAction), Object.values(fields).map(encodeURIComponent)];
    },
  ],
  sale: [
    { trade: sale },
    async (partner) => {
      const { trade: read } = await partner.doSellTrade({ trade: {}, returnUrl: '' });
      return read && draw('sell', read);
    },
  ],
  exchange: [
    swap,
    async (partner) =>
      draw('exchange', await partner.doExchangeTrade({ trade: {}, receiveAddress: '', refundAddress: '' })),
  ],
};

test.each(Object.keys(ENDPOINTS))('%s: whatever field is junk, no screen fails', async (name) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const partner = new SwapryAPI();
  const [answer, use] = ENDPOINTS[name]!;
  const request = vi.spyOn(partner, 'request');
  // The mock returns itself, which is truthy, so `&&` only puts the two steps in order. The intact
  // answer has to draw something first: if it were read as nothing, the loop below would prove
  // little.
  const usual = request.mockResolvedValue(answer) && (await use(partner));
  expect(usual).toBeTruthy();
  for (const [change, spoiled] of spoil(answer)) {
    request.mockResolvedValue(spoiled);
    // Any rejection fails here, a reader's own `INVALID_RESPONSE` included, and the message names
    // the change that caused it.
    const drawn = await use(partner).catch((error) => expect.fail(`${change}: ${error}`));
    // `JSON.stringify(undefined)` gives no string, hence the `null`. The bound catches junk that
    // swells when written out, such as an amount with a huge exponent.
    expect(JSON.stringify(drawn ?? null).length, change).toBeLessThan(10_000);
  }
});

test('a stored trade loses only what is broken', () => {
  // Each change meets another rule: the lone surrogate is cut out of the text, the exponent has
  // more than the two digits allowed, and the bad `holder` makes the reader of the whole
  // `bankAccount` throw.
  const data = {
    ...sale,
    paymentMethod: 'half \ud83d',
    fiatStringAmount: '1e9999999',
    bankAccount: { ...bank, holder: {} },
  };
  // `bankAccounts` stays, since its own entry is intact; only the single `bankAccount` goes, and
  // as a whole.
  const { fiatStringAmount: _, bankAccount: __, ...kept } = sale;
  expect(repairRecord(data)).toEqual({ ...kept, paymentMethod: 'half ' });
});
