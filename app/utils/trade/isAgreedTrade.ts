import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { BankAccount, TradeData } from '../../state/wallet/partnerRecords.ts';
import { DEFAULT_SLIPPAGE } from '../../tables/TRADE_FLOWS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { getSides, isShortened, isWritingOfAmount, ROUNDING } from './tradeAmounts.ts';
import { isSameCode } from './tradeAssets.ts';

/** In percent, how far a rate that isn't fixed may fall between an offer and its trade. */
const RATE_FALL = 5;

const getLoss = ({ isDex, status, swapSlippage = DEFAULT_SLIPPAGE }: TradeData, isFixed?: boolean) => {
  if (isFixed) return ROUNDING;
  if (!isDex) return RATE_FALL;
  // The approval before a swap takes its time, and the user sees the new amount before the swap is signed.
  return status ? 100 : Math.max(RATE_FALL, Number(swapSlippage));
};

/** Whether the user typed what they get. Then a rate that falls shows in what they give. */
const isGainTyped = (type: FlowType, { wantCrypto, amountInCrypto }: TradeData) =>
  type === 'buy' ? !!wantCrypto : type === 'sell' && amountInCrypto === false;

/** What may stand for the digits that a provider hides. A letter does so only in a row. */
const MASK = /[*•●∙…#_]+|[xX]{3,}|\.{2,}/;

const simplify = (number = '') => number.replace(/[^\p{L}\p{N}]/gu, '').toUpperCase();

/** Whether this is how a provider may write a bank account: blanks, dashes, case and hidden digits are its own. */
const isWritingOf = (full = '', written = '') => {
  const number = simplify(full);
  const [start = '', ...rest] = written.split(MASK).map(simplify);
  const end = rest.pop();
  if (end === undefined) return start === number;
  return !!(start || end) && number.startsWith(start) && number.endsWith(end);
};

const isSameBank = ({ bankAccount: chosen }: BankAccount = {}, { bankAccount: named }: BankAccount = {}) =>
  isWritingOf(chosen, named) || isWritingOf(named, chosen);

/** Some coins' addresses may leave out the prefix that names the coin. */
const isSameAddress = (chosen = '', address = '') =>
  isSameCode(chosen.replace(/^.*:/, ''), address.replace(/^.*:/, ''));

/** Of a swap, what its contract is told beside the amounts. */
const isSameSwap = (asked: TradeData, trade: TradeData) => {
  const { approvalType = 'MINIMAL', swapSlippage = DEFAULT_SLIPPAGE, sendStringAmount = '' } = asked;
  if (!trade.isDex !== !asked.isDex || !new Decimal(trade.swapSlippage ?? swapSlippage).eq(swapSlippage)) {
    return false;
  }
  // What comes next is the swap itself. The record may still tell of the approval before it.
  if (trade.status === 'CONFIRM' && approvalType !== 'ZERO') return true;
  return (
    (trade.approvalType ?? 'MINIMAL') === approvalType &&
    // The least approval is one for exactly what is swapped; a coin needs none.
    (approvalType !== 'MINIMAL' ||
      !Number(trade.approvalStringAmount) ||
      isWritingOfAmount(sendStringAmount, trade.approvalStringAmount))
  );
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
  const lost = isShortened(before.to.amount, after.to.amount) ? Math.max(RATE_FALL, fall) : fall;
  const least = new Decimal(before.to.amount ?? 0).times(100 - lost).div(100);
  const areAmountsKept =
    new Decimal(after.from.amount ?? Number.NaN).lte(most) &&
    new Decimal(after.to.amount ?? Number.NaN).gte(least);
  const areCodesKept = (['from', 'to'] as const).every((side) =>
    isSameCode(before[side].currency, after[side].currency),
  );
  const isReceiverKept = !trade.receiveAddress || isSameAddress(asked.receiveAddress, trade.receiveAddress);
  if (!areAmountsKept || !areCodesKept || !isReceiverKept) return false;
  if (type === 'sell') return !trade.bankAccount || isSameBank(asked.bankAccount, trade.bankAccount);
  return type === 'buy' || isSameSwap(asked, trade);
};
