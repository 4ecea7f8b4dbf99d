/*
 * Holds the buy, exchange and sell flows with their quotes, requests and open orders, along with
 * the trades and progress flags they share. Flow actions pass through set, which merges fields
 * into one flow and leaves the other two alone. A flow typically stores its provider info, then a
 * quote request, then the quotes and finally a transaction id. Stored state replaces the whole
 * slice, including anything gathered before it was loaded.
 */
import type { CoinmarketState, FlowType } from '../../state/wallet/CoinmarketState.ts';
import { createReducer } from '../createReducer.ts';

/**
 * Quotes start as empty lists, but the clear actions set them to undefined, so readers have to
 * cope with both.
 */
const initialState: CoinmarketState = {
  buy: { isFromRedirect: false, quotes: [] },
  exchange: { fixedQuotes: [], floatQuotes: [], dexQuotes: [] },
  sell: { showLeaveModal: false, quotes: [], alternativeQuotes: [], isFromRedirect: false },
  composedTransactionInfo: {},
  trades: [],
  isPaying: false,
  isLoading: false,
  lastLoadedTimestamp: 0,
};

/**
 * Merges one level deep. A field given as undefined overwrites the old value, which is how quotes,
 * addressVerified and openOrder are cleared; a field left out of the object is kept.
 */
const set = <Name extends FlowType>(
  state: CoinmarketState,
  flow: Name,
  fields: Partial<CoinmarketState[Name]>,
): CoinmarketState => ({ ...state, [flow]: { ...state[flow], ...fields } });

/**
 * Defaults such as owner = state.buy.owner keep the stored value when an action brings none,
 * because set would otherwise write undefined over it; spendAccount has no such default and is
 * cleared when left out. A new request in any flow records its owner, and in exchange and sell it
 * also drops the open order. Saving a trade strips the action type, removes the trade with the
 * same key and appends the new one: with keys a and b, saving a leaves b, a. Trades without a key
 * are ignored. An open order goes to the flow named by its tradeType.
 */
export const coinmarket = createReducer<CoinmarketState>(initialState, {
  '@storage/loaded': (_, { payload }) => payload.wallet.coinmarket,

  '@coinmarket-buy/save_buy_info': (state, { buyInfo }) => set(state, 'buy', { buyInfo }),
  '@coinmarket-buy/set_is_from_redirect': (state, { isFromRedirect, owner = state.buy.owner }) =>
    set(state, 'buy', { isFromRedirect, owner }),
  '@coinmarket-buy/save_buy_quote_request': (state, { request: quotesRequest, owner }) =>
    set(state, 'buy', { quotesRequest, owner, isFromRedirect: false }),
  '@coinmarket-buy/save_transaction_detail_id': (state, { transactionId }) =>
    set(state, 'buy', { transactionId }),
  '@coinmarket-buy/save_buy_quotes': (state, { quotes, alternativeQuotes }) =>
    set(state, 'buy', { quotes, alternativeQuotes }),
  '@coinmarket-buy/clear_buy_quotes': (state) =>
    set(state, 'buy', { quotes: undefined, alternativeQuotes: undefined }),
  '@coinmarket-buy/verify_address': (state, { addressVerified }) => set(state, 'buy', { addressVerified }),
  '@coinmarket-buy/dispose': (state) => set(state, 'buy', { addressVerified: undefined }),

  '@coinmarket-exchange/save_exchange_info': (state, { exchangeInfo }) =>
    set(state, 'exchange', { exchangeInfo }),
  '@coinmarket-exchange/save_exchange_coin_info': (state, { exchangeCoinInfo }) =>
    set(state, 'exchange', { exchangeCoinInfo }),
  '@coinmarket-exchange/save_exchange_quote_request': (state, { request: quotesRequest, owner }) =>
    set(state, 'exchange', { quotesRequest, owner, openOrder: undefined }),
  '@coinmarket-exchange/save_exchange_quotes': (state, { fixedQuotes, floatQuotes, dexQuotes }) =>
    set(state, 'exchange', { fixedQuotes, floatQuotes, dexQuotes }),
  '@coinmarket-exchange/clear_exchange_quotes': (state) =>
    set(state, 'exchange', { fixedQuotes: undefined, floatQuotes: undefined, dexQuotes: undefined }),
  '@coinmarket-exchange/verify_address': (state, { addressVerified }) =>
    set(state, 'exchange', { addressVerified }),
  '@coinmarket-exchange/save_transaction_id': (state, { transactionId }) =>
    set(state, 'exchange', { transactionId }),

  '@coinmarket-sell/save_sell_info': (state, { sellInfo }) => set(state, 'sell', { sellInfo }),
  '@coinmarket-sell/save_quote_request': (state, { request: quotesRequest, owner }) =>
    set(state, 'sell', { quotesRequest, owner, isFromRedirect: false, openOrder: undefined }),
  '@coinmarket-sell/save_quotes': (state, { quotes, alternativeQuotes }) =>
    set(state, 'sell', { quotes, alternativeQuotes }),
  '@coinmarket-sell/clear_quotes': (state) =>
    set(state, 'sell', { quotes: undefined, alternativeQuotes: undefined }),
  '@coinmarket-sell/show_leave_modal': (
    state,
    { showLeaveModal, spendAccount, spendWallet = state.sell.spendWallet },
  ) => set(state, 'sell', { showLeaveModal, spendAccount, spendWallet }),
  '@coinmarket-sell/set_is_from_redirect': (state, { isFromRedirect, owner = state.sell.owner }) =>
    set(state, 'sell', { isFromRedirect, owner }),
  '@coinmarket-sell/save_transaction_id': (state, { transactionId }) => set(state, 'sell', { transactionId }),

  '@coinmarket-common/save_composed_transaction_info': (state, { info: composedTransactionInfo }) => ({
    ...state,
    composedTransactionInfo,
  }),
  '@coinmarket-common/save_trade': (state, { type: _, ...trade }) =>
    trade.key ? { ...state, trades: [...state.trades.filter(({ key }) => key !== trade.key), trade] } : state,
  '@coinmarket-common/open_order': (state, { order: openOrder }) =>
    set(state, openOrder.tradeType as FlowType, { openOrder }),
  '@coinmarket-common/set_paying': (state, { isPaying }) => ({ ...state, isPaying }),
  '@coinmarket-common/set_loading': (state, { isLoading, lastLoadedTimestamp }) => ({
    ...state,
    isLoading,
    lastLoadedTimestamp: lastLoadedTimestamp ?? state.lastLoadedTimestamp,
  }),
});
