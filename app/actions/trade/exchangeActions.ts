import type { ErrorText } from '../../state/NotificationEntry.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { ExchangeTrade, TradeWatchResult } from '../../state/wallet/partnerRecords.ts';
import { DEFAULT_SLIPPAGE } from '../../tables/TRADE_FLOWS.ts';
import { completeTrade } from '../../utils/trade/completeTrade.ts';
import { getRefundAddress } from '../../utils/trade/getRefundAddress.ts';
import { isAgreedTrade } from '../../utils/trade/isAgreedTrade.ts';
import { selectProvider } from '../../utils/trade/tradeSelectors.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { ERROR_RESPONSE, showTradeError } from './tradeActions.ts';

/**
 * Opens an exchange, or takes a swap to its next step. It gives the partner's record, which replaces ours, or
 * nothing when there is none to go on with.
 */
export const confirmTrade =
  (account: Account, quote: ExchangeTrade, extraField?: string): Thunk<Promise<ExchangeTrade | undefined>> =>
  async (dispatch, getState) => {
    const fail = (error: ErrorText) => void dispatch(showTradeError(error));
    const { receiveAddress = '', isDex, approvalType, approvalSendTxHash } = quote;
    const refundAddress = getRefundAddress(account);
    if (!refundAddress) return fail({ id: 'TR_TRADE_NO_REFUND_ADDRESS' });

    const trade = isDex ? { fromAddress: refundAddress, swapSlippage: DEFAULT_SLIPPAGE, ...quote } : quote;
    const request = { trade, receiveAddress, refundAddress, extraField };
    const answer = await dispatch(getPartner(account)).doExchangeTrade(request);
    if (answer.error || !answer.status || !answer.orderId || answer.status === 'ERROR') {
      return fail(answer.error || ERROR_RESPONSE);
    }
    const isFixed = !isDex && selectProvider(getState(), 'exchange', quote.exchange)?.isFixedRate;
    const agreed = completeTrade('exchange', trade, answer);
    // The partner's record may keep the approval of an earlier step; the user's choice counts.
    return isAgreedTrade('exchange', trade, agreed, isFixed)
      ? { ...agreed, receiveAddress, approvalType, approvalSendTxHash }
      : fail({ id: 'TR_TRADE_OFFER_CHANGED' });
  };

export const watchApproval =
  (account: Account, trade: ExchangeTrade, counter: number): Thunk<Promise<TradeWatchResult>> =>
  (dispatch) =>
    dispatch(getPartner(account)).watchExchangeTrade(trade, counter);
