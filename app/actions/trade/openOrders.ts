import type { Account } from '../../state/wallet/Account.ts';
import type { CoinmarketTrade, FlowType, TradeType } from '../../state/wallet/CoinmarketState.ts';
import type { ExchangeTrade, QuoteRequest, TradeData } from '../../state/wallet/partnerRecords.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import { isPayable } from '../../utils/trade/tradeStatus.ts';
import type { Thunk } from '../Thunk.ts';
import { confirmTrade } from './exchangeActions.ts';
import { saveQuoteRequest } from './quoteActions.ts';
import { gotoTradePage, rememberPage, saveComposedTransactionInfo, saveTrade } from './tradeActions.ts';

/** Keeps an order that can't be paid yet. Gives the key of its record. */
export const keepOrder =
  (account: Account, order: ExchangeTrade): Thunk<string> =>
  (dispatch, getState) => {
    const { composedTransactionInfo } = getState().wallet.coinmarket;
    return dispatch(saveTrade('exchange', order, account, composedTransactionInfo));
  };

const toRequest = (type: TradeType, data: TradeData): QuoteRequest => {
  const { send = '', receive = '', sendStringAmount = '' } = data;
  if (type === 'exchange') return { send, receive, sendStringAmount, dex: 'enable' };
  const { cryptoCurrency = '', cryptoStringAmount = '', fiatCurrency = '', fiatStringAmount = '' } = data;
  const { country = '' } = data;
  return {
    amountInCrypto: true,
    cryptoCurrency,
    cryptoStringAmount,
    fiatCurrency,
    fiatStringAmount,
    country,
  };
};

/** Goes on with an order that waits for its payment, where that is made. */
export const resumeOrder =
  (account: Account, order: CoinmarketTrade): Thunk<Promise<void>> =>
  async (dispatch) => {
    const type = order.tradeType as FlowType;
    const isStillHere = dispatch(rememberPage(account));
    const data = type === 'exchange' ? await dispatch(confirmTrade(account, order.data)) : order.data;
    if (!data || !isStillHere()) return;
    // Its page says how it stands by now, and leads on once it can be paid.
    if (!isPayable({ ...order, data })) return void dispatch(saveTrade(type, data, account, order.fee));
    dispatch(saveQuoteRequest(toRequest(type, data), getAccountMark(account)));
    dispatch(saveComposedTransactionInfo(order.fee ?? {}));
    dispatch({ type: '@coinmarket-common/open_order', order: { ...order, data } });
    await dispatch(gotoTradePage(type, 'offers', account));
  };
