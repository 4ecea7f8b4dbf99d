/*
 * Turns calls for buying, selling and exchanging coins into HTTP requests to the partner's server,
 * and the answers into typed results. An endpoint method picks a path, a body and a fallback
 * shape; #ask then runs request, applies a reader to the answer and turns a failure into the
 * fallback. The key and the server are shared state, read anew for each request.
 * createSwapryAPIKey has to run first: without a key nothing is sent, and the caller gets the
 * fallback.
 */
import type {
  BuyList,
  BuyTrade,
  CountryInfo,
  ExchangeCoinInfo,
  ExchangeProviderInfo,
  ExchangeTrade,
  ExchangeTradeRequest,
  FiatTradeRequest,
  FiatTradeResponse,
  QuoteRequest,
  SellFiatTrade,
  SellList,
  TradeData,
  TradeForm,
  TradeWatchResult,
  VoucherQuote,
  VoucherQuoteRequest,
  VoucherTrade,
} from '../state/wallet/partnerRecords.ts';
import { UNKNOWN_COUNTRY } from '../tables/COUNTRIES.ts';
import { INVALID_RESPONSE, NO_RESPONSE } from '../tables/PARTNER_ERRORS.ts';
import { SWAPRY_SERVERS } from '../tables/SWAPRY_SERVERS.ts';
import { getPartnerKey } from '../utils/trade/getAccountMark.ts';
import { parseAnswer, writeRequest } from '../utils/trade/partnerJson.ts';
import { readList, readRecord, readTrade, readTrades } from '../utils/trade/readPartnerAnswer.ts';

/**
 * In milliseconds. It covers the whole exchange, up to the last byte of the body.
 */
export const PARTNER_TIMEOUT = 30_000;

/** The client of the trade partner. No endpoint fails: each logs what went wrong and gives its fallback. */
export class SwapryAPI {
  server: string;
  #apiKey?: string;
  #accountDescriptor?: string;

  constructor(server: string = SWAPRY_SERVERS.production) {
    this.server = server;
  }

  /**
   * Throws rather than give undefined, so no request goes out without a key. Within request this
   * becomes a rejection that #ask handles.
   */
  getSwapryAPIKey(): string {
    if (!this.#apiKey) throw new Error('apiKey not created');
    return this.#apiKey;
  }

  getCurrentAccountDescriptor(): string | undefined {
    return this.#accountDescriptor;
  }

  /** A request carries the key that is in force when it is made. */
  createSwapryAPIKey(descriptor: string): void {
    // The descriptor is stored after the key: if making the key throws, both fields keep their
    // former values.
    this.#apiKey = getPartnerKey({ descriptor });
    this.#accountDescriptor = descriptor;
  }

  setSwapryAPIServer(server: string): void {
    this.server = server;
  }

  /** With a body it is a POST. A refusal that says why counts as an answer. */
  async request(path: string, body?: object): Promise<unknown> {
    const headers = { 'X-OrvelA-Api': this.getSwapryAPIKey() };
    const timeout = new AbortController();
    // Both fetch and the reading of the body reject with the error given to abort, so a timeout
    // reaches #ask with NO_RESPONSE as its message.
    const timer = setTimeout(() => timeout.abort(new Error(NO_RESPONSE)), PARTNER_TIMEOUT);
    try {
      // Spreading an undefined body adds nothing, which leaves a GET. With a body the second
      // headers object replaces the first, so it has to repeat the key.
      const response = await fetch(this.server + path, {
        mode: 'cors',
        signal: timeout.signal,
        headers,
        ...(body && {
          method: 'POST',
          headers: { ...headers, 'Cache-Control': 'no-cache', 'Content-Type': 'application/json' },
          body: writeRequest(body),
        }),
      });
      // Parsed before the status is looked at, because a refusal may carry its reason: a 400 with
      // an error field is returned, while a 502 with an empty object throws.
      const answer = parseAnswer(await response.text());
      if (response.ok || answer?.error) return answer;
      throw new Error(`Request rejected with status ${response.status}`);
    } finally {
      clearTimeout(timer);
    }
  }

  async #ask<Answer>(
    tag: string,
    path: string,
    body: object | undefined,
    fallback: (error: string) => Answer,
    read = readRecord,
  ): Promise<Answer> {
    try {
      return read(await this.request(path, body)) as Answer;
    } catch (error) {
      console.warn(`[${tag}]`, error);
      // The words of a parser or of the network layer would tell the user nothing.
      if (error instanceof SyntaxError) return fallback(INVALID_RESPONSE);
      // fetch rejects with a TypeError when the network fails. Other errors keep their own words,
      // such as "Request rejected with status 502".
      return fallback(error instanceof TypeError ? NO_RESPONSE : (error as Error).message);
    }
  }

  /**
   * A failure gives undefined instead of an empty array, and its reason goes only to the console.
   */
  #list<Entry>(tag: string, path: string, body?: object, read = readList) {
    return this.#ask<Entry[] | undefined>(tag, path, body, () => undefined, read);
  }

  #quotes<Quote extends TradeData>(tag: string, path: string, request: QuoteRequest) {
    return this.#list<Quote>(tag, path, request, readTrades);
  }

  /**
   * The fallback has the shape of a trade and names the exchange, so the caller still sees whose
   * trade failed.
   */
  #trade<Data>(tag: string, path: string, body: object, exchange?: string) {
    return this.#ask(tag, path, body, (error) => ({ error, exchange }) as Data, readTrade);
  }

  /**
   * The trade is nested in this answer, so the error goes inside trade, and the default readRecord
   * applies.
   */
  #fiatTrade<Data extends TradeData>(tag: string, path: string, request: FiatTradeRequest<Data>) {
    return this.#ask<FiatTradeResponse<Data>>(tag, path, request, (error) => ({
      trade: { error, exchange: request.trade.exchange } as Data,
    }));
  }

  #watch(tag: string, path: string, trade: TradeData) {
    return this.#ask<TradeWatchResult>(tag, path, trade, (error) => ({ error }), readTrade);
  }

  /**
   * The unknown country adds no segment: the path stays /api/info/country, while "CZ" gives
   * /api/info/country/CZ.
   */
  fetchCountryInfo(country = UNKNOWN_COUNTRY) {
    const path = `/api/info/country${country === UNKNOWN_COUNTRY ? '' : `/${encodeURIComponent(country)}`}`;
    return this.#ask<CountryInfo>('fetchCountryInfo', path, undefined, () => ({ country: UNKNOWN_COUNTRY }));
  }

  getBuyList() {
    return this.#ask<BuyList | undefined>('getBuyList', '/api/buy/list', undefined, () => undefined);
  }

  getBuyQuotes(request: QuoteRequest) {
    return this.#quotes<BuyTrade>('getBuyQuotes', '/api/buy/quotes', request);
  }

  doBuyTrade(request: FiatTradeRequest<BuyTrade>) {
    return this.#fiatTrade('doBuyTrade', '/api/buy/trade', request);
  }

  /**
   * Unlike in doBuyTrade, the error stands at the top of the answer, beside the form.
   */
  getBuyTradeForm(request: FiatTradeRequest<BuyTrade>) {
    type Answer = { form?: TradeForm; error?: string };
    return this.#ask<Answer>('getBuyTradeForm', '/api/buy/tradeform', request, (error) => ({ error }));
  }

  watchBuyTrade(trade: BuyTrade, counter: number) {
    return this.#watch('watchBuyTrade', `/api/buy/watch/${counter}`, trade);
  }

  getSellList() {
    return this.#ask<SellList | undefined>('getSellList', '/api/sell/list', undefined, () => undefined);
  }

  getSellQuotes(request: QuoteRequest) {
    return this.#quotes<SellFiatTrade>('getSellQuotes', '/api/sell/fiat/quotes', request);
  }

  doSellTrade(request: FiatTradeRequest<SellFiatTrade>) {
    return this.#fiatTrade('doSellTrade', '/api/sell/fiat/trade', request);
  }

  doSellConfirm(trade: SellFiatTrade) {
    return this.#trade<SellFiatTrade>('doSellConfirm', '/api/sell/fiat/confirm', trade, trade.exchange);
  }

  watchSellTrade(trade: SellFiatTrade, counter: number) {
    return this.#watch('watchSellFiatTrade', `/api/sell/fiat/watch/${counter}`, trade);
  }

  /**
   * Goes through readList, not through readTrades as the other quotes do.
   */
  getVoucherQuotes(request: VoucherQuoteRequest) {
    return this.#list<VoucherQuote>('getVoucherQuotes', '/api/sell/voucher/quotes', request);
  }

  requestVoucherTrade(request: { exchange: string; cryptoCurrency: string; data: string }) {
    return this.#trade<VoucherTrade>('doVoucherTrade', '/api/sell/voucher/trade', request, request.exchange);
  }

  confirmVoucherTrade(trade: VoucherTrade) {
    return this.#trade<VoucherTrade>(
      'confirmVoucherTrade',
      '/api/sell/voucher/confirm',
      trade,
      trade.exchange,
    );
  }

  getExchangeList() {
    return this.#list<ExchangeProviderInfo>('getExchangeList', '/api/exchange/list');
  }

  getExchangeCoins() {
    return this.#list<ExchangeCoinInfo>('getExchangeCoins', '/api/exchange/coins');
  }

  getExchangeQuotes(request: QuoteRequest) {
    return this.#quotes<ExchangeTrade>('getExchangeQuotes', '/api/exchange/quotes', request);
  }

  doExchangeTrade(request: ExchangeTradeRequest) {
    return this.#trade<ExchangeTrade>(
      'doExchangeTrade',
      '/api/exchange/trade',
      request,
      request.trade.exchange,
    );
  }

  watchExchangeTrade(trade: ExchangeTrade, counter: number) {
    return this.#watch('watchExchangeTrade', `/api/exchange/watch/${counter}`, trade);
  }
}

/**
 * Importers share this instance. It starts with the production server and without a key.
 */
export const swapryAPI = new SwapryAPI();
