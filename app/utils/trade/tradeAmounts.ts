import type { FlowType, TradeType } from '../../state/wallet/CoinmarketState.ts';
import type { QuoteRequest, TradeData } from '../../state/wallet/partnerRecords.ts';
import { Decimal } from '../amount/Decimal.ts';

export interface TradeAmount {
  amount?: string;
  currency?: string;
  isFiat?: boolean;
}

/** What the user gives, and what they get. */
export interface TradeSides {
  from: TradeAmount;
  to: TradeAmount;
}

/** In percent, how much of an amount a provider may round away. */
export const ROUNDING = 0.1;

export const isSameAmount = (agreed?: string, written?: string): boolean => {
  const exact = new Decimal(agreed ?? Number.NaN);
  const change = exact.minus(written ?? Number.NaN).abs();
  return change.lte(exact.times(ROUNDING).div(100));
};

/** Whether an amount is the agreed one, only written with fewer decimals: a small one loses much of itself so. */
export const isShortened = (agreed?: string, written = ''): boolean => {
  const exact = new Decimal(agreed ?? Number.NaN);
  const decimals = written.split('.')[1]?.length ?? 0;
  return [Decimal.ROUND_HALF_UP, Decimal.ROUND_DOWN].some((mode) => {
    const short = exact.decimalPlaces(decimals, mode);
    return short.gt(0) && short.eq(written);
  });
};

/** Whether an amount may stand for the agreed one. */
export const isWritingOfAmount = (agreed?: string, written?: string): boolean =>
  isSameAmount(agreed, written) || isShortened(agreed, written);

/** With more decimals the smaller `scale` is, which is the amount itself unless given. */
export const formatCryptoAmount = (amount: string | number, scale = amount): string => {
  const size = new Decimal(scale);
  if (size.lt('0.01')) return new Decimal(amount).toFixed(8);
  return new Decimal(amount).toFixed(size.lt(1) ? 6 : 4);
};

const fiatOf = (data: TradeData) => ({
  amount: data.fiatStringAmount,
  currency: data.fiatCurrency,
  isFiat: true,
});

const SIDES: Record<TradeType, (data: TradeData) => TradeSides> = {
  buy: (data) => ({
    from: fiatOf(data),
    // A request names the amount otherwise than its quotes do.
    to: { amount: data.receiveStringAmount ?? data.cryptoStringAmount, currency: data.receiveCurrency },
  }),
  sell: (data) => ({
    from: { amount: data.cryptoStringAmount, currency: data.cryptoCurrency },
    to: fiatOf(data),
  }),
  exchange: (data) => ({
    from: { amount: data.sendStringAmount, currency: data.send },
    to: { amount: data.receiveStringAmount, currency: data.receive },
  }),
  spend: (data) => ({ from: { amount: data.cryptoAmount, currency: data.cryptoCurrency }, to: {} }),
};

/** Of a trade, a quote or a request. */
export const getSides = (type: TradeType, data: TradeData): TradeSides => SIDES[type](data);

/** The side whose amount the user typed; the offers differ in the other. */
export const getAskedSide = (request: QuoteRequest): keyof TradeSides => {
  if ('wantCrypto' in request) return request.wantCrypto ? 'to' : 'from';
  return 'amountInCrypto' in request && !request.amountInCrypto ? 'to' : 'from';
};

/** The amount of a quote that its limits are about, and the limit that it breaks. */
export const getRange = (type: FlowType, request: QuoteRequest, quote: TradeData) => {
  const asked = getSides(type, quote)[getAskedSide(request)];
  const [min, max] = asked.isFiat
    ? [quote.minFiat, quote.maxFiat]
    : [quote.minCrypto ?? quote.min, quote.maxCrypto ?? quote.max];
  const amount = new Decimal(asked.amount ?? Number.NaN);
  return {
    ...asked,
    min: min && amount.lt(min) ? min : undefined,
    max: max && max !== 'NONE' && amount.gt(max) ? max : undefined,
  };
};
