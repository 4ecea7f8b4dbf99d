/*
 * Holds the numbers and the table by which one set of trading code can serve buying, selling and
 * exchanging. Each entry of the table names the partner operations to call, the field that
 * identifies a trade, the prefix of its draft, its routes and its texts. Code that picks an entry
 * by the kind of trade can take the rest from it without branching again. The entries have the
 * same shape except for their texts, which differ where the flows do.
 */
import type { MessageId } from '@orvel/content';
import type { RouteName } from './ROUTES.ts';

/**
 * The bare domain, without a scheme. The production and staging hosts in SWAPRY_SERVERS are
 * subdomains of it, but localhost is not.
 */
export const SWAPRY_DOMAIN = 'swapry.example';

/** In seconds, from one answer to the next request. */
export const QUOTES_REFETCH_INTERVAL = 30;
/**
 * With the interval above, 40 refreshes span at least 40 × 30 = 1200 seconds, or 20 minutes, plus
 * the time that the answers take.
 */
export const MAX_QUOTE_REFRESHES = 40;

/** In percent. */
export const DEFAULT_SLIPPAGE = '1';

/**
 * Checks the table without widening it: with "as const satisfies", a wrong route or message fails
 * to compile, yet each entry keeps its literal types.
 */
interface TradeFlow {
  /** The partner client's operations. */
  endpoints: { quotes: string; watch: string };
  /** The field of the partner's record by which a trade is stored and asked about. */
  keyField: 'paymentId' | 'orderId';
  /**
   * The type enforces only the prefix, so a fourth flow has to keep "coinmarket-" in front of its
   * own name.
   */
  draft: `coinmarket-${string}`;
  /**
   * All three are required, so a flow without an offers page would not compile.
   */
  routes: Record<'form' | 'offers' | 'detail', RouteName>;
  /**
   * The keys are open because the flows need different texts: selling has no "verify", buying has
   * no "sendFrom", and exchanging has no fiat limits. A misspelled key passes this type, but
   * reading a key that an entry lacks is a type error at the place of use.
   */
  texts: Record<string, MessageId>;
}

/** What tells buying, selling and exchanging apart; the pieces that they share go by it. */
export const TRADE_FLOWS = {
  buy: {
    endpoints: { quotes: 'getBuyQuotes', watch: 'watchBuyTrade' },
    keyField: 'paymentId',
    draft: 'coinmarket-buy',
    routes: {
      form: 'wallet-coinmarket-buy',
      offers: 'wallet-coinmarket-buy-offers',
      detail: 'wallet-coinmarket-buy-detail',
    },
    texts: {
      title: 'TR_NAV_BUY',
      noProviders: 'TR_BUY_NO_PROVIDERS',
      offersFor: 'TR_BUY_OFFERS_FOR',
      showOffers: 'TR_BUY_SHOW_OFFERS',
      minCrypto: 'TR_BUY_VALIDATION_ERROR_MINIMUM_CRYPTO',
      maxCrypto: 'TR_BUY_VALIDATION_ERROR_MAXIMUM_CRYPTO',
      minFiat: 'TR_BUY_VALIDATION_ERROR_MINIMUM_FIAT',
      maxFiat: 'TR_BUY_VALIDATION_ERROR_MAXIMUM_FIAT',
      refresh: 'TR_BUY_OFFERS_REFRESH',
      noOffers: 'TR_BUY_NO_OFFERS',
      otherOffers: 'TR_BUY_OTHER_OFFERS_IN',
      takeOffer: 'TR_BUY_GET_THIS_OFFER',
      provider: 'TR_BUY_PROVIDER',
      paidBy: 'TR_BUY_PAID_BY',
      fees: 'TR_BUY_FEES',
      feesIncluded: 'TR_BUY_ALL_FEES_INCLUDED',
      from: 'TR_BUY_SPEND',
      to: 'TR_BUY_BUY',
      verify: 'TR_BUY_CONFIRM_ON_BRENIK',
      verified: 'TR_BUY_CONFIRMED_ON_BRENIK',
      goToPayment: 'TR_BUY_GO_TO_PAYMENT',
      id: 'TR_BUY_TRANS_ID',
      viewDetails: 'TR_BUY_VIEW_DETAILS',
    },
  },
  sell: {
    endpoints: { quotes: 'getSellQuotes', watch: 'watchSellTrade' },
    keyField: 'orderId',
    draft: 'coinmarket-sell',
    routes: {
      form: 'wallet-coinmarket-sell',
      offers: 'wallet-coinmarket-sell-offers',
      detail: 'wallet-coinmarket-sell-detail',
    },
    texts: {
      title: 'TR_NAV_SELL',
      noProviders: 'TR_SELL_NO_PROVIDERS',
      offersFor: 'TR_SELL_OFFERS_FOR',
      showOffers: 'TR_SELL_SHOW_OFFERS',
      minCrypto: 'TR_SELL_VALIDATION_ERROR_MINIMUM_CRYPTO',
      maxCrypto: 'TR_SELL_VALIDATION_ERROR_MAXIMUM_CRYPTO',
      minFiat: 'TR_SELL_VALIDATION_ERROR_MINIMUM_FIAT',
      maxFiat: 'TR_SELL_VALIDATION_ERROR_MAXIMUM_FIAT',
      refresh: 'TR_SELL_OFFERS_REFRESH',
      noOffers: 'TR_SELL_NO_OFFERS',
      otherOffers: 'TR_SELL_OTHER_OFFERS_IN',
      takeOffer: 'TR_SELL_GET_THIS_OFFER',
      provider: 'TR_SELL_PROVIDER',
      paidBy: 'TR_SELL_PAID_BY',
      fees: 'TR_SELL_FEES',
      feesIncluded: 'TR_SELL_ALL_FEES_INCLUDED',
      from: 'TR_SELL_SPEND',
      to: 'TR_SELL_RECEIVE',
      sendFrom: 'TR_SELL_SEND_FROM',
      sendTo: 'TR_SELL_SEND_TO',
      send: 'TR_SELL_CONFIRM_ON_BRENIK_SEND',
      id: 'TR_SELL_TRANS_ID',
      viewDetails: 'TR_SELL_VIEW_DETAILS',
    },
  },
  exchange: {
    endpoints: { quotes: 'getExchangeQuotes', watch: 'watchExchangeTrade' },
    keyField: 'orderId',
    draft: 'coinmarket-exchange',
    routes: {
      form: 'wallet-coinmarket-exchange',
      offers: 'wallet-coinmarket-exchange-offers',
      detail: 'wallet-coinmarket-exchange-detail',
    },
    texts: {
      title: 'TR_NAV_EXCHANGE',
      noProviders: 'TR_EXCHANGE_NO_PROVIDERS',
      showOffers: 'TR_EXCHANGE_SHOW_OFFERS',
      minCrypto: 'TR_EXCHANGE_VALIDATION_ERROR_MINIMUM_CRYPTO',
      maxCrypto: 'TR_EXCHANGE_VALIDATION_ERROR_MAXIMUM_CRYPTO',
      refresh: 'TR_EXCHANGE_OFFERS_REFRESH',
      takeOffer: 'TR_EXCHANGE_GET_THIS_OFFER',
      provider: 'TR_EXCHANGE_PROVIDER',
      from: 'TR_EXCHANGE_SELL',
      to: 'TR_EXCHANGE_BUY',
      verify: 'TR_EXCHANGE_CONFIRM_ON_BRENIK',
      verified: 'TR_EXCHANGE_CONFIRMED_ON_BRENIK',
      goToPayment: 'TR_EXCHANGE_GO_TO_PAYMENT',
      sendFrom: 'TR_EXCHANGE_SEND_FROM',
      sendTo: 'TR_EXCHANGE_SEND_TO',
      send: 'TR_EXCHANGE_CONFIRM_ON_BRENIK_SEND',
      id: 'TR_EXCHANGE_TRANS_ID',
      viewDetails: 'TR_EXCHANGE_VIEW_DETAILS',
    },
  },
} as const satisfies Record<string, TradeFlow>;
