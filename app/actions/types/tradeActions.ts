import type { AccountParams } from '../../state/RouterState.ts';
import type {
  BuyInfo,
  CoinmarketState,
  CoinmarketTrade,
  ExchangeInfo,
  SellInfo,
} from '../../state/wallet/CoinmarketState.ts';
import type {
  BuyQuoteRequest,
  BuyTrade,
  ExchangeCoinInfo,
  ExchangeQuoteRequest,
  ExchangeTrade,
  SellFiatTrade,
  SellQuoteRequest,
} from '../../state/wallet/partnerRecords.ts';
import type { NoFields } from './NoFields.ts';

/** The trades with the partner's service. */
export interface TradeActions {
  '@coinmarket-buy/save_buy_info': { buyInfo: BuyInfo };
  '@coinmarket-buy/save_buy_quote_request': { request: BuyQuoteRequest; owner?: string };
  '@coinmarket-buy/save_transaction_detail_id': { transactionId: string };
  '@coinmarket-buy/set_is_from_redirect': { isFromRedirect: boolean; owner?: string };
  '@coinmarket-buy/save_buy_quotes': { quotes: BuyTrade[]; alternativeQuotes?: BuyTrade[] };
  '@coinmarket-buy/clear_buy_quotes': NoFields;
  '@coinmarket-buy/verify_address': { addressVerified: string };
  '@coinmarket-buy/dispose': NoFields;

  '@coinmarket-exchange/save_exchange_info': { exchangeInfo: ExchangeInfo };
  '@coinmarket-exchange/save_exchange_coin_info': { exchangeCoinInfo: ExchangeCoinInfo[] };
  '@coinmarket-exchange/save_exchange_quote_request': { request: ExchangeQuoteRequest; owner?: string };
  '@coinmarket-exchange/save_exchange_quotes': {
    /**
     * All three lists are required, so a kind without offers has to be passed as an empty list.
     * Buying and selling differ: they have one list of quotes and an optional one of alternatives.
     */
    fixedQuotes: ExchangeTrade[];
    floatQuotes: ExchangeTrade[];
    dexQuotes: ExchangeTrade[];
  };
  '@coinmarket-exchange/clear_exchange_quotes': NoFields;
  '@coinmarket-exchange/verify_address': { addressVerified: string };
  '@coinmarket-exchange/save_transaction_id': { transactionId: string };

  '@coinmarket-sell/save_sell_info': { sellInfo: SellInfo };
  '@coinmarket-sell/show_leave_modal': {
    /**
     * The flag is the only required field, so `{ showLeaveModal: false }` with the type is a
     * complete action. The account and the wallet can each be left out independently.
     */
    showLeaveModal: boolean;
    spendAccount?: AccountParams;
    spendWallet?: string;
  };
  '@coinmarket-sell/save_quote_request': { request: SellQuoteRequest; owner?: string };
  '@coinmarket-sell/save_quotes': { quotes: SellFiatTrade[]; alternativeQuotes?: SellFiatTrade[] };
  '@coinmarket-sell/clear_quotes': NoFields;
  '@coinmarket-sell/save_transaction_id': { transactionId: string };
  '@coinmarket-sell/set_is_from_redirect': { isFromRedirect: boolean; owner?: string };

  '@coinmarket-common/save_composed_transaction_info': { info: CoinmarketState['composedTransactionInfo'] };
  '@coinmarket-common/save_trade': CoinmarketTrade;
  '@coinmarket-common/open_order': { order: CoinmarketTrade };
  '@coinmarket-common/set_paying': { isPaying: boolean };
  '@coinmarket-common/load_data': NoFields;
  '@coinmarket-common/set_loading': { isLoading: boolean; lastLoadedTimestamp?: number };
}
