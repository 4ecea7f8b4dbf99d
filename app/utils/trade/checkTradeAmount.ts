import type { MessageId, NestedMessage } from '@orvel/content';
import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import { TRADE_FLOWS } from '../../tables/TRADE_FLOWS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { checkAmount, type AmountLimits as Funds } from '../send/fieldRules.ts';
import type { AmountLimits } from './quotes.ts';

interface Rules extends Partial<Funds> {
  decimals: number;
  isFiat?: boolean;
  limits?: AmountLimits;
}

const getLimitTexts = (type: FlowType, isFiat?: boolean): [min: MessageId, max: MessageId] => {
  const { texts } = TRADE_FLOWS[type];
  return isFiat && 'minFiat' in texts ? [texts.minFiat, texts.maxFiat] : [texts.minCrypto, texts.maxCrypto];
};

/** What is wrong with the amount of a trade form. An empty field is only unfinished. */
export const checkTradeAmount = (
  type: FlowType,
  text: string,
  { isFiat, limits, available = 'Infinity', ...funds }: Rules,
): NestedMessage | undefined => {
  if (!text) return undefined;
  const amount = new Decimal(text);
  if (limits && !limits.isFiat === !isFiat && amount.gt(0)) {
    const { min, max, currency } = limits;
    const [below, above] = getLimitTexts(type, isFiat);
    if (min && amount.lt(min))
      return { id: below, values: { minimum: new Decimal(min).toFixed(), currency } };
    if (max && amount.gt(max))
      return { id: above, values: { maximum: new Decimal(max).toFixed(), currency } };
  }
  const id = checkAmount(text, { ...funds, available });
  return id && { id, values: { decimals: funds.decimals, reserve: funds.reserve, dust: funds.dust } };
};
