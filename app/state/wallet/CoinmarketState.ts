import type { AccountType, NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { AccountParams } from '../RouterState.ts';
import type { FormFeeLevel } from './FeesState.ts';
import type {
  BuyList,
  BuyProviderInfo,
  BuyQuoteRequest,
  BuyTrade,
  ExchangeCoinInfo,
  ExchangeProviderInfo,
  ExchangeQuoteRequest,
  ExchangeTrade,
  SellFiatTrade,
  SellList,
  SellProviderInfo,
  SellQuoteRequest,
  TradeData,
} from './partnerRecords.ts';

/** The kinds of trade that have a form, offers and a detail page. */
export type FlowType = 'buy' | 'sell' | 'exchange';
export type TradeType = FlowType | 'spend';

export interface CoinmarketTrade {
  tradeType: TradeType;
  /** The partner's id of the payment or the order, unless another provider's trade has that already. */
  key: string;
  /** Of the last save, in ISO 8601. */
  date: string;
  data: TradeData;
  account: { descriptor: string; symbol: NetworkSymbol; accountType: AccountType; accountIndex: number };
  /** How a sale or an exchange is paid, while or in case it isn't. Those of earlier releases have none, and are all paid. */
  fee?: ComposedTransactionInfo;
  /** Of the wallet's payment. A trade that has it is never paid again. */
  txid?: string;
  /** When its payment was sent, or was last in doubt again, in milliseconds. */
  sentAt?: number;
  /** The payment's number among those of an XRP account. */
  sequence?: number;
  /** A digest of what the voucher shop has posted for it. */
  checkout?: string;
  /** The partner has yet to acknowledge the payment. */
  needsConfirmation?: boolean;
  /** No server has said yet that it has the payment, or another one may take that off the chain. */
  isOpen?: true;
  /** Its payment has come to nothing, and can be made again. */
  isUnpaid?: true;
  /** That payment, and what the partner's record said of it. Others may still bring it to a block. */
  lost?: { txid: string; data: Partial<TradeData> };
}

/** Codes are in lower case, here and in the exchange's sets. */
interface FiatInfo<Provider> {
  providerInfos: Record<string, Provider>;
  supportedFiatCurrencies: Set<string>;
  supportedCryptoCurrencies: Set<string>;
}

export interface BuyInfo extends FiatInfo<BuyProviderInfo> {
  buyInfo: BuyList;
}

export interface SellInfo extends FiatInfo<SellProviderInfo> {
  sellList: SellList;
}

export interface ExchangeInfo {
  providerInfos: Record<string, ExchangeProviderInfo>;
  buySymbols: Set<string>;
  sellSymbols: Set<string>;
}

/** The fee that was chosen on a form, for the payment that follows. */
export interface ComposedTransactionInfo {
  /** The mark of the account that pays it. */
  owner?: string;
  /** The contract of the token that is paid; absent for the coin. */
  token?: string;
  selectedFee?: FormFeeLevel['label'];
  composed?: { fee: string; feePerByte: string; feeLimit?: string };
}

/** A request, with its quotes, is of use to one account alone. */
interface Owned {
  /** The mark of the account that made the request. */
  owner?: string;
  /** With which the offers page goes on, until the next request. */
  openOrder?: CoinmarketTrade;
}

export interface CoinmarketState {
  buy: Owned & {
    transactionId?: string;
    /** Until the next request. */
    isFromRedirect: boolean;
    buyInfo?: BuyInfo;
    quotesRequest?: BuyQuoteRequest;
    quotes?: BuyTrade[];
    alternativeQuotes?: BuyTrade[];
    /** The address that the device has shown. */
    addressVerified?: string;
  };
  exchange: Owned & {
    exchangeInfo?: ExchangeInfo;
    exchangeCoinInfo?: ExchangeCoinInfo[];
    transactionId?: string;
    quotesRequest?: ExchangeQuoteRequest;
    fixedQuotes?: ExchangeTrade[];
    floatQuotes?: ExchangeTrade[];
    dexQuotes?: ExchangeTrade[];
    addressVerified?: string;
  };
  sell: Owned & {
    showLeaveModal: boolean;
    /** For which the voucher shop was opened. */
    spendAccount?: AccountParams;
    /** The state of the device from whose wallet that was. The shop stays open when no warning is needed any more. */
    spendWallet?: string;
    sellInfo?: SellInfo;
    quotesRequest?: SellQuoteRequest;
    quotes?: SellFiatTrade[];
    alternativeQuotes?: SellFiatTrade[];
    transactionId?: string;
    isFromRedirect: boolean;
  };
  composedTransactionInfo: ComposedTransactionInfo;
  trades: CoinmarketTrade[];
  /** From the press of a pay button until the payment is broadcast or given up. */
  isPaying: boolean;
  isLoading: boolean;
  /** When the partner's lists were loaded, in milliseconds. */
  lastLoadedTimestamp: number;
}

/** The values of trade forms by the form's type and the account's key. */
export type FormDraftsState = Record<string, unknown>;
