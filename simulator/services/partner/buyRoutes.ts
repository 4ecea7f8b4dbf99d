/*
 * Serves purchases of coins for ordinary money, from the list of providers to the finished order.
 * Quotes are kept by their id, and a trade request looks its quote up again, adds an order and
 * answers with a payment page. Sending that page off puts the order's id into a shared set, which
 * the order's next callback consults to move from SUBMITTED to APPROVAL_PENDING and then to
 * SUCCESS.
 */
import { randomUUID } from 'node:crypto';
import { Refusal } from '../../chain/chain.ts';
import type { Route } from '../service.ts';
import {
  api,
  type Desk,
  type FiatTradeRequest,
  fiatTradeRoute,
  needsLogin,
  openLogin,
  recall,
  watchRoute,
} from './desk.ts';
import { BUY_PROVIDERS, COUNTRY, describeProvider, providerOf } from './providers.ts';
import { type FiatRequest, quoteFiat } from './quoteFiat.ts';
import type { BuyTrade } from './records.ts';

type QuoteRequest = FiatRequest & Pick<BuyTrade, 'wantCrypto' | 'receiveCurrency'>;

export function buyRoutes(desk: Desk): Route[] {
  const { url, orders, pages, customer } = desk;
  const offers = new Map<string, BuyTrade>();
  const paid = new Set<string>();

  // Needs both the order and its offer, so the order must have been added before. The trade route
  // calls it for a new purchase and buy/tradeform to open the page again.
  const openPayment = ({ trade, returnUrl }: FiatTradeRequest<BuyTrade>, key: string) => {
    const { id, payout } = orders.get(trade.paymentId, key);
    const { exchange, fiatStringAmount, fiatCurrency } = recall(offers, trade.quoteId);
    return pages.open({
      provider: providerOf(BUY_PROVIDERS, exchange),
      returnUrl,
      title: `Pay ${fiatStringAmount} ${fiatCurrency}`,
      text: `You get ${payout?.amount} ${payout?.ticker} at ${payout?.address}.`,
      button: 'Pay',
      // Paying only notes the id; the status changes when next runs. Sending the page off twice
      // has no further effect.
      submit: () => paid.add(id),
    });
  };

  return [
    api('GET', 'buy/list', () => ({
      country: COUNTRY,
      suggestedFiatCurrency: 'USD',
      providers: BUY_PROVIDERS.map((provider) => ({
        ...describeProvider(provider, url, 'paymentId'),
        tradedFiatCurrencies: provider.currencies,
        tradedCoins: provider.coins,
      })),
    })),

    api('POST', 'buy/quotes', ({ wantCrypto, receiveCurrency, ...request }: QuoteRequest, key) => {
      // One login is enough for the quotes, whereas needsLogin compares the number of logins with
      // the number asked for.
      const isLoggedIn = (provider: string) => customer(key).logins.has(provider);
      const question = {
        ...request,
        side: 'buy',
        ticker: receiveCurrency,
        inCrypto: wantCrypto,
        isLoggedIn,
      } as const;
      return quoteFiat(BUY_PROVIDERS, question).map(([offer, receiveStringAmount]) => {
        const quote = { ...offer, wantCrypto, receiveCurrency, receiveStringAmount };
        // An offer without an id is shown but not kept, and a trade that names no quote is
        // answered with a login instead.
        if (quote.quoteId) offers.set(quote.quoteId, quote);
        return quote;
      });
    }),

    fiatTradeRoute<BuyTrade>('buy', async ({ trade, returnUrl }, key) => {
      const provider = providerOf(BUY_PROVIDERS, trade.exchange);
      if (!trade.quoteId || needsLogin(desk, provider, key)) {
        // There is no purchase yet that could have an id.
        const answer = { ...trade, paymentId: undefined, status: 'LOGIN_REQUEST' };
        return [answer, openLogin(desk, provider, key, returnUrl)];
      }
      // Amounts and currencies come from the kept offer; of the client's trade only the address
      // and the ids are used.
      const offer = recall(offers, trade.quoteId);
      const { receiveAddress, orderId } = trade;
      await orders.receivedBy(offer.receiveCurrency, receiveAddress);
      // For a provider with its own ids, paymentId in a returned trade is the provider's, and the
      // client's first id lives on in originalPaymentId. That one is therefore preferred.
      const clientsId = trade.originalPaymentId ?? trade.paymentId;
      if (!clientsId) throw new Refusal('"paymentId" is missing.');
      // A provider with its own ids gets a fresh one at each request, made of its name and a UUID.
      const id = provider.hasOwnIds ? `${provider.name}-${randomUUID()}` : clientsId;
      const order = orders.add({
        id,
        kind: 'buy',
        key,
        status: 'SUBMITTED',
        payout: {
          ticker: offer.receiveCurrency,
          amount: offer.receiveStringAmount!,
          address: receiveAddress!,
        },
        // The pending status is tested first, so that it lasts for one look and then gives way to
        // SUCCESS. The other way round, a paid order would stay pending for good.
        next: async () => {
          if (order.status === 'APPROVAL_PENDING') return 'SUCCESS';
          return paid.has(id) ? 'APPROVAL_PENDING' : order.status;
        },
      });
      const made: BuyTrade = {
        ...offer,
        orderId,
        receiveAddress: order.payout?.address,
        status: order.status,
        paymentId: id,
        originalPaymentId: provider.hasOwnIds ? clientsId : undefined,
      };
      // Opened last, because the page's text is read from the order just added.
      return [made, openPayment({ trade: made, returnUrl }, key)];
    }),

    api('POST', 'buy/tradeform', (request: FiatTradeRequest<BuyTrade>, key) => ({
      form: openPayment(request, key),
    })),
    watchRoute(desk, 'buy', 'paymentId'),
  ];
}
