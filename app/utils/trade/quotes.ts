import type { ExchangeInfo, FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { QuoteRequest, SellFiatTrade, TradeData } from '../../state/wallet/partnerRecords.ts';
import { Decimal } from '../amount/Decimal.ts';
import { getAskedSide, getRange, getSides } from './tradeAmounts.ts';
import { isSameCode } from './tradeAssets.ts';

/** Buy and sell: in the asked currency, in another. Exchange: fixed rate, floating rate, swaps. */
export type QuoteLists = TradeData[][];

/** What the providers accept, when none took the amount. */
export interface AmountLimits {
  currency?: string;
  isFiat?: boolean;
  min?: number;
  max?: number;
}

/** Whether a quote or a trade is about the coins that were asked for. */
export const matchesRequest = (type: FlowType, request: TradeData, quote: TradeData): boolean => {
  const [asked, offered] = [getSides(type, request), getSides(type, quote)];
  return (['from', 'to'] as const).every(
    (side) => asked[side].isFiat || isSameCode(asked[side].currency, offered[side].currency),
  );
};

export const isQuoteInvalid = (type: FlowType, request: QuoteRequest, quote: TradeData): boolean => {
  const { min, max } = getRange(type, request, quote);
  // Who has yet to go to the provider's page gets a whole offer only after it.
  const needsPage =
    type !== 'exchange' && (!quote.quoteId || (type === 'sell' && needToRegisterOrVerifyBankAccount(quote)));
  const lacksAmount = Object.values(getSides(type, quote)).some(({ amount }) =>
    amount === undefined ? !needsPage : !new Decimal(amount).gt(0),
  );
  const isOutOfRange = type === 'exchange' && !!(min || max);
  return !!quote.error || lacksAmount || isOutOfRange || !matchesRequest(type, request, quote);
};

export const needToRegisterOrVerifyBankAccount = ({ quoteId, bankAccounts }: SellFiatTrade): boolean =>
  !!quoteId && !bankAccounts?.some(({ verified }) => verified);

/** Each quote gets ids of our own, by which its return link and its order know it. */
export const processFiatQuotes = (quotes: TradeData[]): QuoteLists => {
  const named = quotes.map((quote) => ({
    ...quote,
    orderId: crypto.randomUUID(),
    paymentId: crypto.randomUUID(),
  }));
  const isAlternative = ({ tags }: TradeData) => !!tags?.includes('alternativeCurrency');
  return [
    named.filter((quote) => !isAlternative(quote)),
    named.filter((quote) => isAlternative(quote) && !quote.error),
  ];
};

/** A kind without a valid quote is shown only when no kind has one. */
export const splitExchangeQuotes = (
  request: QuoteRequest,
  quotes: TradeData[],
  exchangeInfo?: ExchangeInfo,
): QuoteLists => {
  const isValid = (quote: TradeData) => !isQuoteInvalid('exchange', request, quote);
  const kindOf = ({ isDex, exchange = '' }: TradeData) => {
    if (isDex) return 'dex';
    return exchangeInfo?.providerInfos[exchange]?.isFixedRate ? 'fixed' : 'float';
  };
  return ['fixed', 'float', 'dex'].map((kind) => {
    const group = quotes.filter((quote) => kindOf(quote) === kind);
    const valid = group.filter(isValid);
    const outOfRange = group.filter((quote) => !isValid(quote) && !quote.error);
    if (valid.length) return [...valid, ...outOfRange];
    return quotes.some(isValid) ? [] : [...outOfRange, ...group.filter(({ error }) => error)];
  });
};

/** The lowest minimum and the highest maximum that the amount broke, unless some provider takes it. */
export const getAmountLimits = (
  type: FlowType,
  request: QuoteRequest,
  lists: QuoteLists,
): AmountLimits | undefined => {
  const quotes = type === 'buy' ? (lists[0] ?? []) : lists.flat();
  if (quotes.some((quote) => !isQuoteInvalid(type, request, quote))) return undefined;
  const ranges = quotes.map((quote) => getRange(type, request, quote));
  const [mins, maxes] = [ranges.flatMap(({ min }) => min ?? []), ranges.flatMap(({ max }) => max ?? [])];
  if (!mins.length && !maxes.length) return undefined;
  // The offers say best what lies between the providers' ranges.
  if (mins.length && maxes.length && type !== 'exchange') return undefined;
  const { currency, isFiat } = getSides(type, request)[getAskedSide(request)];
  return {
    currency,
    isFiat,
    min: mins.length ? Math.min(...mins) : undefined,
    max: maxes.length ? Math.max(...maxes) : undefined,
  };
};
