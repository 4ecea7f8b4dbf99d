import type { FlowType, TradeType } from '../../state/wallet/CoinmarketState.ts';
import type { QuoteRequest, TradeData } from '../../state/wallet/partnerRecords.ts';
import { getAskedSide, getSides, isWritingOfAmount } from './tradeAmounts.ts';
import { isSameCode } from './tradeAssets.ts';

/** What the user takes with an offer. The partner need not repeat it in its trade. */
// biome-ignore format: one row a subject
const TAKEN: (keyof TradeData)[] = [
  'exchange', 'quoteId', 'paymentMethod', 'country', 'wantCrypto', 'amountInCrypto', 'bankAccount',
  'fiatCurrency', 'fiatStringAmount', 'receiveCurrency', 'cryptoCurrency', 'cryptoStringAmount',
  'send', 'sendStringAmount', 'receive', 'receiveStringAmount', 'extraFieldDescription',
  'isDex', 'fromAddress', 'approvalType', 'swapSlippage',
];

const getTypedPayment = (type: TradeType, { amountInCrypto }: TradeData) => {
  if (type === 'exchange') return 'sendStringAmount';
  return type === 'sell' && amountInCrypto !== false ? 'cryptoStringAmount' : undefined;
};

/** The coins that the user typed are paid as typed, where a provider only writes them with fewer digits. */
const keepTypedPayment = <Data extends TradeData>(type: TradeType, asked: TradeData, answer: Data): Data => {
  const field = getTypedPayment(type, asked);
  if (!field) return answer;
  const [typed, written] = [asked[field], answer[field]];
  return isWritingOfAmount(typed, written) ? { ...answer, [field]: typed } : answer;
};

const AMOUNTS = {
  buy: { from: 'fiatStringAmount', to: 'receiveStringAmount' },
  sell: { from: 'cryptoStringAmount', to: 'fiatStringAmount' },
  exchange: { from: 'sendStringAmount', to: 'receiveStringAmount' },
} as const;

/** An offer need not repeat the request. One in another currency has no amount from there. */
export const completeQuote = (type: FlowType, request: QuoteRequest, quote: TradeData): TradeData => {
  const side = getAskedSide(request);
  const { amount, currency } = getSides(type, request)[side];
  const { fiatCurrency, receiveCurrency, cryptoCurrency, send, receive, ...more }: TradeData = request;
  const { wantCrypto, amountInCrypto } = more;
  const named = { fiatCurrency, receiveCurrency, cryptoCurrency, send, receive, ...quote };
  const typed = isSameCode(currency, getSides(type, named)[side].currency) && {
    [AMOUNTS[type][side]]: amount,
  };
  // These tell which side may move with the price.
  return keepTypedPayment(type, request, { ...typed, ...named, wantCrypto, amountInCrypto });
};

/** The partner's trade, with what it leaves out of the offer that it was asked for. */
export const completeTrade = (type: TradeType, asked: TradeData, answer: TradeData): TradeData => {
  const taken = Object.fromEntries(TAKEN.map((name) => [name, asked[name]]));
  return keepTypedPayment(type, asked, { ...taken, ...answer });
};
