import type { Account } from '../../state/wallet/Account.ts';
import type { ExchangeTrade, TradeWatchResult } from '../../state/wallet/partnerRecords.ts';
import { DEFAULT_SLIPPAGE } from '../../tables/TRADE_FLOWS.ts';
import { matchesRequest } from '../../utils/trade/quotes.ts';
import { getUnusedAddressFromAccount, isSameCode } from '../../utils/trade/tradeAssets.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { showTradeError } from './tradeActions.ts';

const ERROR_RESPONSE = 'Error response from the server';
const OTHER_TRADE = 'The provider changed the coins or the receiving address. Choose another offer.';
const NO_REFUND_ADDRESS = 'The account has no unused address for a refund.';

/**
 * Opens an exchange, or takes a swap to its next step. It gives the partner's record, which replaces ours, or
 * nothing when there is none to go on with.
 */
export const confirmTrade =
  (account: Account, quote: ExchangeTrade, extraField?: string): Thunk<Promise<ExchangeTrade | undefined>> =>
  async (dispatch) => {
    const fail = (error: string) => void dispatch(showTradeError(error));
    const { receiveAddress = '', isDex, approvalSendTxHash } = quote;
    const refundAddress = getUnusedAddressFromAccount(account).address;
    if (!refundAddress) return fail(NO_REFUND_ADDRESS);

    const trade = isDex ? { fromAddress: refundAddress, swapSlippage: DEFAULT_SLIPPAGE, ...quote } : quote;
    const request = { trade, receiveAddress, refundAddress, extraField };
    const answer = await dispatch(getPartner(account)).doExchangeTrade(request);
    if (answer.error || !answer.status || !answer.orderId || answer.status === 'ERROR') {
      return fail(answer.error || ERROR_RESPONSE);
    }
    const isAgreed =
      matchesRequest('exchange', quote, answer) &&
      !answer.isDex === !isDex &&
      isSameCode(answer.receiveAddress ?? receiveAddress, receiveAddress);
    return isAgreed ? { ...answer, receiveAddress, approvalSendTxHash } : fail(OTHER_TRADE);
  };

export const watchApproval =
  (account: Account, trade: ExchangeTrade, counter: number): Thunk<Promise<TradeWatchResult>> =>
  (dispatch) =>
    dispatch(getPartner(account)).watchExchangeTrade(trade, counter);
