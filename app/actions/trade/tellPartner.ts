import { selectTrade } from '../../utils/trade/tradeSelectors.ts';
import type { Thunk } from '../Thunk.ts';
import { showTradeError, translateTradeError } from './tradeActions.ts';
import { confirmPayment } from './watchTrade.ts';

/** Whatever the partner says now, the trade stays paid. A swap's partner also finds it on the chain. */
export const tellPartner =
  (key: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const error = await dispatch(confirmPayment(key));
    if (!error || selectTrade(getState(), key)?.tradeType === 'exchange') return;
    const values = { error: translateTradeError(error) };
    dispatch(showTradeError({ id: 'TR_TRADE_SENT_UNCONFIRMED', values }));
  };
