import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { BankAccount, TradeData } from '../../state/wallet/partnerRecords.ts';
import { DEFAULT_SLIPPAGE } from '../../tables/TRADE_FLOWS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { getSides } from './tradeAmounts.ts';
import { isSameCode } from './tradeAssets.ts';

/** In percent, how far a rate that isn't fixed may fall between an offer and its trade. */
const RATE_FALL = 5;

const getLoss = (
  type: FlowType,
  { isDex, swapSlippage = DEFAULT_SLIPPAGE }: TradeData,
  isFixed?: boolean,
) => {
  if (type !== 'exchange' || isFixed) return 0;
  return isDex ? Math.max(RATE_FALL, Number(swapSlippage)) : RATE_FALL;
};

const isSameBank = (chosen?: BankAccount, bank?: BankAccount) => {
  const [a = '', b = ''] = [chosen, bank].map((known) => known?.bankAccount?.replaceAll(' ', ''));
  return a === b;
};

/**
 * Whether the partner's trade is for what was asked of it: the user took an offer, and agrees to nothing less.
 *
 * @param asked the offer with what the user has chosen
 * @param isFixed the rate of an exchange binds its provider, as those of purchases and sales do
 */
export const isAgreedTrade = (
  type: FlowType,
  asked: TradeData,
  trade: TradeData,
  isFixed?: boolean,
): boolean => {
  const [before, after] = [getSides(type, asked), getSides(type, trade)];
  const least = new Decimal(before.to.amount ?? 0).times(100 - getLoss(type, asked, isFixed)).div(100);
  const areAmountsKept =
    new Decimal(after.from.amount ?? Number.NaN).lte(before.from.amount ?? 0) &&
    new Decimal(after.to.amount ?? Number.NaN).gte(least);
  const areCodesKept = (['from', 'to'] as const).every((side) =>
    isSameCode(before[side].currency, after[side].currency),
  );
  const isReceiverKept = !trade.receiveAddress || isSameCode(trade.receiveAddress, asked.receiveAddress);
  if (!areAmountsKept || !areCodesKept || !isReceiverKept) return false;
  if (type === 'sell') return !trade.bankAccount || isSameBank(asked.bankAccount, trade.bankAccount);
  if (type === 'buy') return true;

  const { approvalType = 'MINIMAL', swapSlippage = DEFAULT_SLIPPAGE, sendStringAmount = '' } = asked;
  return (
    !trade.isDex === !asked.isDex &&
    new Decimal(trade.swapSlippage ?? swapSlippage).eq(swapSlippage) &&
    (trade.approvalType ?? 'MINIMAL') === approvalType &&
    // The least approval is one for exactly what is swapped.
    (approvalType !== 'MINIMAL' ||
      new Decimal(trade.approvalStringAmount ?? sendStringAmount).eq(sendStringAmount))
  );
};
