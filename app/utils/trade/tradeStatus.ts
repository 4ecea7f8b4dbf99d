import type { CoinmarketTrade, TradeType } from '../../state/wallet/CoinmarketState.ts';
import { type StatusRow, type StatusView, TRADE_STATUSES, UNPAID } from '../../tables/TRADE_STATUSES.ts';

export const findStatus = (type: TradeType, status = ''): StatusRow =>
  (TRADE_STATUSES[type] as StatusRow[]).find(({ statuses }) => statuses?.includes(status) ?? true)!;

/** Whether the partner waits for a payment that came to nothing. */
const isPaymentMissing = ({ tradeType, data: { status }, isUnpaid }: CoinmarketTrade) =>
  !!isUnpaid &&
  (tradeType === 'spend' || (status !== 'CONVERTING' && findStatus(tradeType, status).tone === 'open'));

/** Whether an order that the partner has looked at again goes on to its payment. */
export const isPayable = (trade: CoinmarketTrade): boolean => {
  const { status, isDex, dexTx, sendAddress } = trade.data;
  const isReady = status === 'CONFIRM' || (isDex && status?.startsWith('APPROVAL_'));
  if (trade.tradeType !== 'exchange' || isReady) return true;
  return !!(isDex ? dexTx : sendAddress) && isPaymentMissing(trade);
};

export const getStatusView = (trade: CoinmarketTrade): StatusView => {
  const { tradeType, data, fee, txid } = trade;
  const isReady = data.status === 'CONFIRM' || data.status === 'APPROVAL_REQ' || isPaymentMissing(trade);
  const view: StatusView = findStatus(tradeType, data.status).view!;
  if (!fee || txid || !isReady) return view;
  // The partner may have to get ready anew for a payment that came to nothing.
  return isPayable(trade) ? UNPAID.view : { ...view, resume: UNPAID.view.resume };
};

/** What the history says: of an order that waits for the user's coins the same as its page. */
export const getStatusLabel = (trade: CoinmarketTrade): Pick<StatusRow, 'label' | 'tone'> =>
  isPaymentMissing(trade) || getStatusView(trade) === UNPAID.view
    ? UNPAID
    : findStatus(trade.tradeType, trade.data.status);
