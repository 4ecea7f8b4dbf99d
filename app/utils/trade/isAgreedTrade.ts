import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { BankAccount, TradeData } from '../../state/wallet/partnerRecords.ts';
import { DEFAULT_SLIPPAGE } from '../../tables/TRADE_FLOWS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { getSides, isSameAmount, ROUNDING } from './tradeAmounts.ts';
import { isSameCode } from './tradeAssets.ts';

/** In percent, how far a rate that isn't fixed may fall between an offer and its trade. */
const RATE_FALL = 5;

const getLoss = ({ isDex, swapSlippage = DEFAULT_SLIPPAGE }: TradeData, isFixed?: boolean) => {
  if (isFixed) return ROUNDING;
  return isDex ? Math.max(RATE_FALL, Number(swapSlippage)) : RATE_FALL;
};

/** Whether the user typed what they get. Then a rate that falls shows in what they give. */
const isGainTyped = (type: FlowType, { wantCrypto, amountInCrypto }: TradeData) =>
  type === 'buy' ? !!wantCrypto : type === 'sell' && amountInCrypto === false;

const isSameBank = (chosen?: BankAccount, bank?: BankAccount) => {
  const [a = '', b = ''] = [chosen, bank].map((known) => known?.bankAccount?.replaceAll(' ', ''));
  return a === b;
};

/**
 * Whether the partner's trade is for what was asked of it: the user took an offer, and agrees to nothing less.
 *
 * @param asked the offer with what the user has chosen
 * @param isFixed the rate binds the provider
 */
export const isAgreedTrade = (
  type: FlowType,
  asked: TradeData,
  trade: TradeData,
  isFixed?: boolean,
): boolean => {
  const [before, after] = [getSides(type, asked), getSides(type, trade)];
  const loss = getLoss(asked, isFixed);
  const [rise, fall] = isGainTyped(type, asked) ? [loss, ROUNDING] : [ROUNDING, loss];
  const most = new Decimal(before.from.amount ?? 0).times(100 + rise).div(100);
  const least = new Decimal(before.to.amount ?? 0).times(100 - fall).div(100);
  const areAmountsKept =
    new Decimal(after.from.amount ?? Number.NaN).lte(most) &&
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
    // The least approval is one for exactly what is swapped; a coin needs none.
    (approvalType !== 'MINIMAL' ||
      !Number(trade.approvalStringAmount) ||
      isSameAmount(sendStringAmount, trade.approvalStringAmount))
  );
};
