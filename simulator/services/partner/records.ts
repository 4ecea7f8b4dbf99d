/** The records of the partner's API, as far as this server reads or writes them. */

interface Trade {
  exchange: string;
  orderId?: string;
  status?: string;
  error?: string;
}

/** What a purchase and a sale have in common. */
export interface FiatOffer extends Trade {
  /**
   * Missing when the amount is out of range or the customer must log in first. Such an offer can't
   * be traded yet.
   */
  quoteId?: string;
  paymentId?: string;
  paymentMethod: string;
  fiatCurrency: string;
  fiatStringAmount?: string;
  country?: string;
  /**
   * Whole units of `fiatCurrency`, which may differ from the currency asked for.
   */
  minFiat: number;
  maxFiat: number;
  minCrypto: number;
  maxCrypto: number;
  tags?: string[];
  infoNote?: string;
}

export interface BuyTrade extends FiatOffer {
  wantCrypto: boolean;
  receiveCurrency: string;
  receiveStringAmount?: string;
  receiveAddress?: string;
  /**
   * The wallet's id, when the provider replaced `paymentId` with its own.
   */
  originalPaymentId?: string;
}

export interface BankAccount {
  holder: string;
  bankAccount: string;
  /**
   * A sale is refused for an account where this is false.
   */
  verified: boolean;
}

export interface SellTrade extends FiatOffer {
  amountInCrypto: boolean;
  cryptoCurrency: string;
  cryptoStringAmount?: string;
  bankAccounts?: BankAccount[];
  bankAccount?: BankAccount;
  destinationAddress?: string;
  /**
   * `sell/fiat/confirm` refuses a trade without it.
   */
  txid?: string;
}

export interface ExchangeTrade extends Trade {
  orderId: string;
  send: string;
  sendStringAmount: string;
  receive: string;
  receiveStringAmount?: string;
  min: number;
  /**
   * JSON has no Infinity, so a missing upper limit is a word.
   */
  max: number | 'NONE';
  sendAddress?: string;
  receiveAddress?: string;
  /**
   * For XRP this is the destination tag, as text.
   */
  partnerPaymentExtraId?: string;
  extraFieldDescription?: ExtraField;
  isDex?: boolean;
  fromAddress?: string;
  /**
   * `value` is in whole ether, such as "0.1", and not in wei.
   */
  dexTx?: { from: string; to: string; value: string; data: string };
  approvalType?: 'MINIMAL' | 'INFINITE' | 'ZERO';
  approvalStringAmount?: string;
  /**
   * What the pool may already spend, in whole tokens.
   */
  preapprovedStringAmount?: string;
  approvalSendTxHash?: string;
  receiveTxHash?: string;
  swapSlippage?: string;
  approvalGasEstimate?: number;
  swapGasEstimate?: number;
}

export interface ExchangeRequest {
  trade: ExchangeTrade;
  receiveAddress: string;
  refundAddress: string;
  extraField?: string;
}

export interface ExtraField {
  name: string;
  description: string;
  required: boolean;
  type: 'hex' | 'number';
}

export interface TradeForm {
  formMethod: 'GET' | 'POST';
  formAction: string;
  fields: Record<string, string>;
}
