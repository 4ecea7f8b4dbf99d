import type { Account } from '../../state/wallet/Account.ts';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import type { ExchangeTrade } from '../../state/wallet/partnerRecords.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import type { Thunk } from '../Thunk.ts';
import { confirmTrade } from './exchangeActions.ts';
import { saveQuoteRequest } from './quoteActions.ts';
import { gotoTradePage, rememberPage, saveComposedTransactionInfo, saveTrade } from './tradeActions.ts';

/** Keeps an order that can't be paid yet. */
export const keepOrder =
  (account: Account, order: ExchangeTrade): Thunk =>
  (dispatch, getState) => {
    const { composedTransactionInfo } = getState().wallet.coinmarket;
    dispatch(saveTrade('exchange', order, account, composedTransactionInfo));
  };

/** Goes on with an order that has become ready, where its payment is made. */
export const resumeOrder =
  (account: Account, order: CoinmarketTrade): Thunk<Promise<void>> =>
  async (dispatch) => {
    const isStillHere = dispatch(rememberPage(account));
    const data = await dispatch(confirmTrade(account, order.data));
    if (!data || !isStillHere()) return;
    const { send = '', receive = '', sendStringAmount = '' } = data;
    dispatch(saveQuoteRequest({ send, receive, sendStringAmount, dex: 'enable' }, getAccountMark(account)));
    dispatch(saveComposedTransactionInfo(order.fee ?? {}));
    dispatch({ type: '@coinmarket-exchange/open_order', order: { ...order, data } });
    await dispatch(gotoTradePage('exchange', 'offers', account));
  };
