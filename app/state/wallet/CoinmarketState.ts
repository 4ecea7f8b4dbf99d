import type { AccountType, NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { FormFeeLevel } from './FeesState.ts';
import type { PrecomposedTx } from './SendState.ts';

/** What the partner's service sends or is sent, as it stands. */
export type PartnerRecord = Record<string, unknown>;

export interface CoinmarketTrade {
  tradeType: 'buy' | 'sell' | 'exchange' | 'spend';
  /** The partner's id of the payment or the order. */
  key: string;
  /** Of the last save, in ISO 8601. */
  date: string;
  data: PartnerRecord;
  account: { descriptor: string; symbol: NetworkSymbol; accountType: AccountType; accountIndex: number };
}

interface CachedAccountInfo {
  symbol?: NetworkSymbol;
  index?: number;
  accountType?: AccountType;
  shouldSubmit: boolean;
}

export interface CoinmarketState {
  buy: {
    transactionId?: string;
    isFromRedirect: boolean;
    buyInfo?: PartnerRecord;
    quotesRequest?: PartnerRecord;
    cachedAccountInfo: CachedAccountInfo;
    quotes?: PartnerRecord[];
    alternativeQuotes?: PartnerRecord[];
    /** The address that the device has shown. */
    addressVerified?: string;
  };
  exchange: {
    exchangeInfo?: PartnerRecord;
    exchangeCoinInfo?: PartnerRecord[];
    transactionId?: string;
    quotesRequest?: PartnerRecord;
    fixedQuotes?: PartnerRecord[];
    floatQuotes?: PartnerRecord[];
    dexQuotes?: PartnerRecord[];
    addressVerified?: string;
  };
  sell: {
    showLeaveModal: boolean;
    sellInfo?: PartnerRecord;
    quotesRequest?: PartnerRecord;
    quotes?: PartnerRecord[];
    alternativeQuotes?: PartnerRecord[];
    transactionId?: string;
    isFromRedirect: boolean;
  };
  composedTransactionInfo: { selectedFee?: FormFeeLevel['label']; composed?: Partial<PrecomposedTx> };
  trades: CoinmarketTrade[];
  isLoading: boolean;
  /** When the partner's lists were loaded, in milliseconds. */
  lastLoadedTimestamp: number;
}

/** The values of trade forms by the form's type and the account's key. */
export type FormDraftsState = Record<string, unknown>;
