import { createSelector } from 'reselect';
import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinmarketTrade, FlowType, TradeType } from '../../state/wallet/CoinmarketState.ts';
import type { ExchangeProviderInfo, TradeData } from '../../state/wallet/partnerRecords.ts';
import { SWAPRY_SERVERS } from '../../tables/SWAPRY_SERVERS.ts';
import { TRADE_FLOWS } from '../../tables/TRADE_FLOWS.ts';
import { getAccountMark } from './getAccountMark.ts';
import type { QuoteLists } from './quotes.ts';
import { isSameCode } from './tradeAssets.ts';
import { findStatus } from './tradeStatus.ts';

export const getIdField = (type: TradeType): 'paymentId' | 'orderId' =>
  type === 'sell' || type === 'exchange' ? TRADE_FLOWS[type].keyField : 'paymentId';

/** The partner's id of a payment or an order. Each stored trade has one. */
export const getTradeId = (type: TradeType, data: TradeData): string | undefined => data[getIdField(type)];

/** The record of a trade. Providers number theirs on their own, so two of them may come to the same id. */
export const findTrade = (
  trades: readonly CoinmarketTrade[],
  type: TradeType,
  data: TradeData,
): CoinmarketTrade | undefined => {
  const id = getTradeId(type, data);
  const isSameProvider = ({ exchange }: TradeData) =>
    !exchange || !data.exchange || isSameCode(exchange, data.exchange);
  return trades.find(
    (trade) =>
      id && trade.tradeType === type && getTradeId(type, trade.data) === id && isSameProvider(trade.data),
  );
};

/** Under which a trade is stored: its id, unless another trade has that already. */
export const getTradeKey = (trades: readonly CoinmarketTrade[], type: TradeType, data: TradeData): string => {
  const id = getTradeId(type, data) ?? '';
  const isUsed = () => trades.some(({ key }) => key === id);
  return findTrade(trades, type, data)?.key ?? (isUsed() ? [id, type, data.exchange].join(' ') : id);
};

export const isFinalStatus = (type: FlowType, status?: string): boolean =>
  findStatus(type, status).tone !== 'open';

/** Whether the partner must be told of a trade's payment. An exchange's provider watches its address itself. */
export const needsReport = (type: TradeType, { isDex }: TradeData): boolean =>
  type === 'sell' || type === 'spend' || (type === 'exchange' && !!isDex);

export const isWatched = ({ tradeType, data }: CoinmarketTrade): boolean =>
  tradeType !== 'spend' && !!data.status && !isFinalStatus(tradeType, data.status);

export const selectTrade = ({ wallet }: AppState, key?: string): CoinmarketTrade | undefined =>
  wallet.coinmarket.trades.find((trade) => trade.key === key);

export const selectTradeByPayment = ({ wallet }: AppState, txid: string): CoinmarketTrade | undefined =>
  wallet.coinmarket.trades.find((trade) => trade.txid === txid);

export const selectIsPaid = (state: AppState, type: TradeType, data: TradeData): boolean =>
  !!findTrade(state.wallet.coinmarket.trades, type, data)?.txid;

/** The order with which the offers page goes on, unless it is paid by now. */
export const selectOpenOrder = (state: AppState, type: FlowType): CoinmarketTrade | undefined => {
  const { openOrder } = state.wallet.coinmarket[type];
  return openOrder && !selectTrade(state, openOrder.key)?.txid ? openOrder : undefined;
};

/** Newest first. */
export const selectAccountTrades = createSelector(
  [
    ({ wallet }: AppState) => wallet.coinmarket.trades,
    ({ wallet }: AppState) => wallet.selectedAccount.account?.descriptor,
  ],
  (trades, descriptor) =>
    trades
      .filter(({ account }) => account.descriptor === descriptor)
      .sort((a, b) => b.date.localeCompare(a.date)),
);

/** The trade of the detail page. A provider's page leads back to a purchase by the id that it had as an offer. */
export const selectShownTrade = (state: AppState, type: FlowType): CoinmarketTrade | undefined => {
  const id = state.wallet.coinmarket[type].transactionId;
  const trades = selectAccountTrades(state).filter(({ tradeType }) => tradeType === type);
  return (
    trades.find(({ key }) => key === id) ??
    trades.find(({ data }) => id && [data.originalPaymentId, getTradeId(type, data)].includes(id))
  );
};

/** Whether a provider's page has led back to a trade that was begun in another wallet. */
export const selectIsOfOtherWallet = (
  { wallet: { coinmarket } }: AppState,
  type: FlowType,
  account?: Account,
): boolean =>
  type !== 'exchange' &&
  coinmarket[type].isFromRedirect &&
  !(account && coinmarket[type].owner === getAccountMark(account));

/** The list that a kind of trade needs, once it is loaded. */
export const selectPartnerInfo = ({ wallet: { coinmarket } }: AppState, type: TradeType) => {
  if (type === 'exchange') return coinmarket.exchange.exchangeInfo;
  return type === 'buy' ? coinmarket.buy.buyInfo : coinmarket.sell.sellInfo;
};

export const selectProvider = (
  state: AppState,
  type: TradeType,
  name = '',
): ExchangeProviderInfo | undefined => selectPartnerInfo(state, type)?.providerInfos[name];

/** Nothing after a request that failed. */
export const selectQuoteLists = (
  { wallet: { coinmarket } }: AppState,
  type: FlowType,
): QuoteLists | undefined => {
  const { fixedQuotes, floatQuotes, dexQuotes } = coinmarket.exchange;
  const lists =
    type === 'exchange'
      ? [fixedQuotes, floatQuotes, dexQuotes]
      : [coinmarket[type].quotes, coinmarket[type].alternativeQuotes];
  return lists.every((list) => !!list) ? lists : undefined;
};

export const selectPartnerServer = ({ orvel }: AppState): string =>
  orvel.settings.debug.swapryAPIUrl ?? SWAPRY_SERVERS.production;
