import type { Account } from '../../state/wallet/Account.ts';
import type { TradeType } from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import { TRADE_FLOWS } from '../../tables/TRADE_FLOWS.ts';
import { isFinalStatus } from '../../utils/trade/tradeSelectors.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { showTradeError, translateTradeError } from './tradeActions.ts';

interface Order {
  type: TradeType;
  trade: TradeData;
  account: Account;
}

/** Whether the partner takes no payment for an order any more: it has it, or has ended the order. The user reads so. */
export const isOver =
  ({ type, trade, account }: Order): Thunk<Promise<boolean>> =>
  async (dispatch) => {
    if (type === 'spend') return false;
    const { watch } = TRADE_FLOWS[type].endpoints;
    const { status, error } = await dispatch(getPartner(account))[watch](trade, 0);
    // The partner has the coins, though the user may have been told that their payment was lost.
    if (status === 'CONVERTING' || status === 'SUCCESS') {
      dispatch(showTradeError({ id: 'TR_TRADE_PAID' }));
      return true;
    }
    if (!isFinalStatus(type, status)) return false;
    dispatch(
      showTradeError(
        error
          ? { id: 'TR_TRADE_ORDER_OVER_REASON', values: { error: translateTradeError(error) } }
          : { id: 'TR_TRADE_ORDER_OVER' },
      ),
    );
    return true;
  };
