/*
 * Turns a request for a buy, sell or swap into stored quotes and an open offers page. The request
 * goes into the wallet state first and the old quotes are cleared; then the partner's answer is
 * completed, sorted into lists and saved. The stored request also serves as the token by which a
 * late answer is recognised, so saving has to come before fetching.
 */
import type { Account } from '../../state/wallet/Account.ts';
import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { BuyTrade, QuoteRequest } from '../../state/wallet/partnerRecords.ts';
import { TRADE_FLOWS } from '../../tables/TRADE_FLOWS.ts';
import { completeQuote } from '../../utils/trade/completeTrade.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import {
  type AmountLimits,
  getAmountLimits,
  processFiatQuotes,
  type QuoteLists,
  splitExchangeQuotes,
} from '../../utils/trade/quotes.ts';
import type { AppAction } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { gotoTradePage, rememberPage } from './tradeActions.ts';

/** @param owner the mark of the account that it is for */
export const saveQuoteRequest = (request: QuoteRequest, owner?: string): AppAction => {
  // The presence of a key decides, not its value: a request with wantCrypto false is still a buy.
  // Whatever has neither key counts as an exchange.
  if ('wantCrypto' in request) return { type: '@coinmarket-buy/save_buy_quote_request', request, owner };
  if ('amountInCrypto' in request) return { type: '@coinmarket-sell/save_quote_request', request, owner };
  return { type: '@coinmarket-exchange/save_exchange_quote_request', request, owner };
};

/**
 * The lists are told apart by position alone. A missing one becomes empty, except
 * alternativeQuotes, which may stay undefined.
 */
const SAVE_QUOTES: Record<FlowType, (lists: QuoteLists) => AppAction> = {
  buy: ([quotes = [], alternativeQuotes]) => ({
    type: '@coinmarket-buy/save_buy_quotes',
    quotes,
    alternativeQuotes,
  }),
  sell: ([quotes = [], alternativeQuotes]) => ({
    type: '@coinmarket-sell/save_quotes',
    quotes,
    alternativeQuotes,
  }),
  exchange: ([fixedQuotes = [], floatQuotes = [], dexQuotes = []]) => ({
    type: '@coinmarket-exchange/save_exchange_quotes',
    fixedQuotes,
    floatQuotes,
    dexQuotes,
  }),
};

const CLEAR_QUOTES: Record<FlowType, AppAction> = {
  buy: { type: '@coinmarket-buy/clear_buy_quotes' },
  sell: { type: '@coinmarket-sell/clear_quotes' },
  exchange: { type: '@coinmarket-exchange/clear_exchange_quotes' },
};

/** Nothing when the request failed. */
export const fetchQuotes =
  (type: FlowType, account: Account, request: QuoteRequest): Thunk<Promise<QuoteLists | undefined>> =>
  async (dispatch, getState) => {
    const answer = await dispatch(getPartner(account))[TRADE_FLOWS[type].endpoints.quotes](request);
    if (!answer) return undefined;
    const quotes = answer.map((quote) => completeQuote(type, request, quote));
    return type === 'exchange'
      ? splitExchangeQuotes(request, quotes, getState().wallet.coinmarket.exchange.exchangeInfo)
      : processFiatQuotes(quotes);
  };

/** Opens the offers for a request, unless it gives the limits that the amount has to keep. */
export const requestOffers =
  (
    type: FlowType,
    account: Account,
    request: QuoteRequest,
    { checkLimits = true } = {},
  ): Thunk<Promise<AmountLimits | undefined>> =>
  async (dispatch, getState) => {
    // Taken before the first wait, so that it stands for the page where the user asked.
    const isStillHere = dispatch(rememberPage(account));
    dispatch(saveQuoteRequest(request, getAccountMark(account)));
    dispatch(CLEAR_QUOTES[type]);
    const lists = await dispatch(fetchQuotes(type, account, request));

    // Compared by identity: a newer request, even with equal contents, makes this answer stale,
    // and it is dropped.
    if (getState().wallet.coinmarket[type].quotesRequest !== request) return undefined;
    const limits = lists && checkLimits ? getAmountLimits(type, request, lists) : undefined;
    // Leaves before saving, so the quotes stay cleared and the page stays open.
    if (limits) return limits;
    if (lists) dispatch(SAVE_QUOTES[type](lists));
    // A failed fetch gets here too, and opens the offers with no quotes saved.
    if (isStillHere()) await dispatch(gotoTradePage(type, 'offers', account));
    return undefined;
  };

/**
 * Fields that the old trade lacks become empty strings. With the limits unchecked, the offers open
 * even for an amount outside them.
 */
export const buyAgain =
  (
    account: Account,
    { fiatCurrency = '', receiveCurrency = '', fiatStringAmount = '' }: BuyTrade,
  ): Thunk<Promise<unknown>> =>
  (dispatch, getState) => {
    const country = getState().wallet.coinmarket.buy.buyInfo?.buyInfo.country;
    const request = { wantCrypto: false, fiatCurrency, receiveCurrency, fiatStringAmount, country };
    return dispatch(requestOffers('buy', account, request, { checkLimits: false }));
  };
