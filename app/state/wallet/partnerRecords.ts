// What the partner's service sends and is sent. Amounts are decimal texts in coins or tokens. Any field of an
// answer may be missing, and a status may be one that we don't know.

export interface ProviderInfo {
  /** What a quote's `exchange` names. */
  name: string;
  companyName?: string;
  logo?: string;
  /** Both hold "{{paymentId}}" or "{{orderId}}". */
  statusUrl?: string;
  supportUrl?: string;
}

export interface BuyProviderInfo extends ProviderInfo {
  tradedFiatCurrencies?: string[];
  tradedCoins?: string[];
}

export interface SellProviderInfo extends BuyProviderInfo {
  /** "Voucher" marks the provider of the spend page. */
  type?: string;
  voucherSiteOrigin?: string;
}

export interface ExchangeProviderInfo extends ProviderInfo {
  isFixedRate?: boolean;
  kycPolicy?: string;
  kycUrl?: string;
  /** What it gives, and what it takes. */
  buyTickers?: string[];
  sellTickers?: string[];
}

export interface CountryInfo {
  country?: string;
}

export interface BuyList extends CountryInfo {
  error?: string;
  suggestedFiatCurrency?: string;
  providers?: BuyProviderInfo[];
}

export interface SellList extends CountryInfo {
  error?: string;
  providers?: SellProviderInfo[];
}

export interface ExchangeCoinInfo {
  ticker?: string;
  name?: string;
  category?: string;
  /** The chain of a token, such as "ETH". */
  token?: string;
}

interface FiatQuoteRequest {
  fiatCurrency: string;
  country?: string;
  /** The request's flag says which of the two counts. */
  fiatStringAmount?: string;
  cryptoStringAmount?: string;
}

export interface BuyQuoteRequest extends FiatQuoteRequest {
  wantCrypto: boolean;
  receiveCurrency: string;
}

export interface SellQuoteRequest extends FiatQuoteRequest {
  amountInCrypto: boolean;
  cryptoCurrency: string;
}

export interface ExchangeQuoteRequest {
  send: string;
  receive: string;
  sendStringAmount: string;
  dex: 'enable';
}

export type QuoteRequest = BuyQuoteRequest | SellQuoteRequest | ExchangeQuoteRequest;

export interface VoucherQuoteRequest extends CountryInfo {
  cryptoCurrency: string;
  language: string;
  refundAddress?: string;
}

export interface TradeWatchResult {
  status?: string;
  error?: string;
}

interface Trade extends TradeWatchResult {
  /** The provider's name. */
  exchange?: string;
}

interface FiatTrade extends Trade {
  paymentId?: string;
  orderId?: string;
  /** Absent while the provider wants a login first. */
  quoteId?: string;
  paymentMethod?: string;
  fiatCurrency?: string;
  fiatStringAmount?: string;
  country?: string;
  minFiat?: number;
  maxFiat?: number;
  minCrypto?: number;
  maxCrypto?: number;
  tags?: string[];
  infoNote?: string;
}

export interface BuyTrade extends FiatTrade {
  /** Our id of a payment to which the provider has given its own. */
  originalPaymentId?: string;
  receiveCurrency?: string;
  receiveStringAmount?: string;
  receiveAddress?: string;
  wantCrypto?: boolean;
}

export interface BankAccount {
  holder?: string;
  bankAccount?: string;
  verified?: boolean;
}

export interface SellFiatTrade extends FiatTrade {
  cryptoCurrency?: string;
  cryptoStringAmount?: string;
  amountInCrypto?: boolean;
  bankAccounts?: BankAccount[];
  bankAccount?: BankAccount;
  destinationAddress?: string;
  txid?: string;
}

export interface ExtraFieldDescription {
  name?: string;
  description?: string;
  required?: boolean;
  type?: 'hex' | 'number';
}

/** The approval or the swap that is to be signed next. */
export interface DexTransaction {
  from?: string;
  to?: string;
  value?: string;
  data?: string;
}

export type DexApprovalType = 'MINIMAL' | 'INFINITE' | 'ZERO';

export interface ExchangeTrade extends Trade {
  orderId?: string;
  send?: string;
  sendStringAmount?: string;
  receive?: string;
  receiveStringAmount?: string;
  min?: number;
  max?: number | 'NONE';
  /** Where the user pays, and with which XRP tag. */
  sendAddress?: string;
  partnerPaymentExtraId?: string;
  receiveAddress?: string;
  extraFieldDescription?: ExtraFieldDescription;
  /** What the user has put into it. */
  extraField?: string;

  isDex?: boolean;
  fromAddress?: string;
  dexTx?: DexTransaction;
  approvalType?: DexApprovalType;
  approvalStringAmount?: string;
  preapprovedStringAmount?: string;
  approvalSendTxHash?: string;
  /** Of the swap. */
  receiveTxHash?: string;
  /** In percent. */
  swapSlippage?: string;
  approvalGasEstimate?: number;
  swapGasEstimate?: number;
}

export interface VoucherQuote {
  siteUrl?: string;
  error?: string;
}

export interface VoucherTrade extends Trade {
  paymentId?: string;
  cryptoAmount?: string;
  cryptoCurrency?: string;
  destinationAddress?: string;
}

/** A quote or a trade of any kind. */
export type TradeData = BuyTrade & SellFiatTrade & ExchangeTrade & VoucherTrade;

/** A page of the provider. */
export interface TradeForm {
  formMethod?: 'GET' | 'POST' | 'IFRAME';
  formAction?: string;
  fields?: Record<string, string>;
}

export interface FiatTradeRequest<Data> {
  trade: Data;
  returnUrl: string;
}

export interface FiatTradeResponse<Data> {
  trade?: Data;
  tradeForm?: { form?: TradeForm };
  error?: string;
}

export interface ExchangeTradeRequest {
  trade: ExchangeTrade;
  receiveAddress: string;
  refundAddress: string;
  extraField?: string;
}
