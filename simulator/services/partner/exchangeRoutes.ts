/*
 * Serves exchanges of one coin for another: lists, quotes, trades and the watching of orders.
 * Quotes are kept by order id, and a trade request is checked against the kept offer. Offers of a
 * dex go on to Swaps, while the others get a deposit address and an order whose next callback
 * follows the payment on the chain until the payout is due.
 */
import { randomInt, randomUUID } from 'node:crypto';
import { Refusal } from '../../chain/chain.ts';
import type { Route } from '../service.ts';
import { ASSETS, assetOf, priceOf, readAmount, writeAmount } from './assets.ts';
import { api, type Desk, recall, watchRoute } from './desk.ts';
import { describeProvider, EXCHANGE_PROVIDERS, type ExchangeProvider, providerOf } from './providers.ts';
import type { ExchangeRequest, ExchangeTrade } from './records.ts';
import type { Swaps } from './Swaps.ts';

type QuoteRequest = Pick<ExchangeTrade, 'send' | 'receive' | 'sendStringAmount'> & { dex?: string };

/**
 * Looked up by the type of the asset's extra field, so each type needs a pattern here.
 */
const EXTRA_FIELDS = { number: /^\d+$/, hex: /^[0-9a-f]+$/i };

function quote(
  { name, kind, fee, limits }: ExchangeProvider,
  { send, receive, sendStringAmount }: QuoteRequest,
): ExchangeTrade {
  const [given, wanted] = [assetOf(send), assetOf(receive)];
  const amount = readAmount(sendStringAmount);
  // The provider's limits are in dollars and are turned into the coin sent, at three significant
  // digits: 20 dollars at a price of 170 give 0.118. An infinite limit stays infinite and is told
  // as NONE below.
  const [min, max] = limits.map((dollars) => Number((dollars / priceOf(given)).toPrecision(3))) as [
    number,
    number,
  ];
  // The fee is taken before converting: 2 coins at 170 with a fee of 0.01, into one priced at 1,
  // give 336.6.
  const received = (amount * priceOf(given) * (1 - fee)) / priceOf(wanted);
  // An amount outside the limits still gets an offer, with min and max but no amount to receive.
  // The trade route refuses such an offer.
  return {
    orderId: randomUUID(),
    exchange: name,
    send,
    sendStringAmount,
    receive,
    receiveStringAmount: amount < min || amount > max ? undefined : writeAmount(received, wanted),
    min,
    max: max === Infinity ? 'NONE' : max,
    extraFieldDescription: wanted.extraField,
    ...(kind === 'dex' && {
      isDex: true,
      swapGasEstimate: 52_000,
      approvalGasEstimate: given.token && 51_500,
    }),
  };
}

export function exchangeRoutes(desk: Desk, swaps: Swaps): Route[] {
  const { url, orders } = desk;
  const offers = new Map<string, ExchangeTrade>();

  return [
    api('GET', 'exchange/list', () =>
      EXCHANGE_PROVIDERS.map((provider) => ({
        ...describeProvider(provider, url, 'orderId'),
        isFixedRate: provider.kind === 'fixed',
        kycPolicy: provider.kycPolicy,
        kycUrl: `${url}/partner/support/identity`,
        buyTickers: provider.coins,
        sellTickers: provider.coins.filter((ticker) => assetOf(ticker).chain),
      })),
    ),

    api('GET', 'exchange/coins', () =>
      ASSETS.map(({ ticker, name, category, token }) => ({ ticker, name, category, token: token && 'ETH' })),
    ),

    api('POST', 'exchange/quotes', (request: QuoteRequest) => {
      const { send, receive, dex } = request;
      // A dex takes part only if the request says "enable"; the other kinds are offered
      // regardless.
      const quotes = EXCHANGE_PROVIDERS.filter(
        ({ coins, kind }) =>
          send !== receive &&
          coins.includes(send) &&
          coins.includes(receive) &&
          (kind !== 'dex' || dex === 'enable'),
      ).map((provider) => quote(provider, request));
      // Kept under the id that the trade request has to name later.
      for (const offer of quotes) offers.set(offer.orderId, offer);
      return quotes;
    }),

    api('POST', 'exchange/trade', async (request: ExchangeRequest, key): Promise<Partial<ExchangeTrade>> => {
      const { trade, receiveAddress, refundAddress, extraField } = request;
      const offer = recall(offers, trade.orderId);
      const { orderId, send, receive, receiveStringAmount, extraFieldDescription: extra } = offer;
      if (!receiveStringAmount) throw new Refusal('The amount is out of range.');
      await orders.receivedBy(receive, receiveAddress);
      // Branches off before a deposit is opened, because a swap is paid to the pool contract and
      // has no address of its own.
      if (offer.isDex) return swaps.trade(offer, request, key);
      await orders.receivedBy(send, refundAddress);
      // The extra field is optional: an empty one passes unchecked.
      if (extra && extraField && !EXTRA_FIELDS[extra.type].test(extraField))
        throw new Refusal(`${extra.name} is not valid.`);

      // XRP deposits get a destination tag. randomInt leaves out its upper bound, so the tag lies
      // between 1 and 2 ** 32 - 1 and fits the 32 bits that the ledger has for it.
      const deposit = await orders.openDeposit(
        send,
        offer.sendStringAmount,
        send === 'XRP' ? randomInt(1, 2 ** 32) : undefined,
      );
      const order = orders.add({
        id: orderId,
        kind: 'exchange',
        key,
        status: orders.manners.isSlow ? 'CREATING' : 'CONFIRM',
        deposit,
        // A mined deposit takes two looks, first CONVERTING and then SUCCESS, so that a watcher
        // sees the step between. A deposit that hasn't arrived leaves the status as it is.
        next: async () => {
          if (order.status === 'CREATING') return 'CONFIRM';
          const progress = await orders.progressOf(deposit);
          if (progress === 'mined') return order.status === 'CONVERTING' ? 'SUCCESS' : 'CONVERTING';
          return progress === 'pending' ? 'CONFIRMING' : order.status;
        },
      });
      // While the order is being created, the answer carries no address to pay to.
      const isReady = order.status !== 'CREATING';
      // Until it is paid, the customer may still choose another address.
      if (!isReady || order.status === 'CONFIRM') {
        // Only a numeric field becomes a tag of the payout; a hex one is checked above and goes no
        // further.
        const tag = extra?.type === 'number' && extraField ? Number(extraField) : undefined;
        order.payout = { ticker: receive, amount: receiveStringAmount, address: receiveAddress, tag };
      }
      // A terse provider repeats only the id and the amount, with at most 5 decimals: 0.1234567
      // comes back as 0.12346.
      const { isTerse } = providerOf(EXCHANGE_PROVIDERS, offer.exchange);
      return {
        ...(isTerse
          ? { orderId, sendStringAmount: writeAmount(Number(offer.sendStringAmount), { decimals: 5 }) }
          : offer),
        status: order.status,
        sendAddress: isReady ? order.deposit?.address : undefined,
        partnerPaymentExtraId: order.deposit?.tag?.toString(),
        receiveAddress: order.payout?.address,
      };
    }),
    watchRoute(desk, 'exchange', 'orderId'),
  ];
}
