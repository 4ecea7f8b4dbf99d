import type { Account } from '../../state/wallet/Account.ts';
import type { TradeType } from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import type { Thunk } from '../Thunk.ts';
import { confirmTrade } from './exchangeActions.ts';
import { getPartner } from './getPartner.ts';
import { showTradeError, translateTradeError } from './tradeActions.ts';
import { confirmSale } from './watchTrade.ts';

/** Whatever the partner says now, the trade stays paid. An exchange's provider watches the chain itself. */
export const tellPartner =
  (type: TradeType, sent: TradeData, account: Account): Thunk<Promise<void>> =>
  async (dispatch) => {
    if (type === 'spend') await dispatch(getPartner(account)).confirmVoucherTrade(sent);
    else if (type === 'exchange' && sent.isDex) await dispatch(confirmTrade(account, sent));
    else if (type === 'sell') {
      const error = await dispatch(confirmSale(sent.orderId!));
      if (!error) return;
      const values = { error: translateTradeError(error) };
      dispatch(showTradeError({ id: 'TR_TRADE_SENT_UNCONFIRMED', values }));
    }
  };
