import {
  confirmTradePayment,
  doubtTradePayment,
  moveTradePayment,
  reclaimTradePayment,
} from '../actions/trade/followTradePayment.ts';
import { loadPartnerLists } from '../actions/trade/loadPartnerLists.ts';
import { showReturnedAccount } from '../actions/trade/showReturnedAccount.ts';
import { confirmPayments } from '../actions/trade/watchTrade.ts';
import type { AppMiddleware } from './Middleware.ts';

/**
 * Loads the partner's lists when a trade page asks for them, finds the account to which a provider leads back, and
 * keeps trades up with what becomes of their payments.
 */
export const coinmarketMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    if (action.type === '@coinmarket-common/load_data') void dispatch(loadPartnerLists());
    const result = next(action);
    switch (action.type) {
      case '@orvel/ready':
      case '@coinmarket-common/load_data':
        dispatch(confirmPayments());
        break;
      case '@send/payment-taken':
        dispatch(confirmTradePayment(action.txid));
        dispatch(reclaimTradePayment(action.txid));
        break;
      case '@send/payment-doubted':
        dispatch(doubtTradePayment(action.txid));
        break;
      case '@send/payment-lost':
        dispatch(moveTradePayment(action.txid, action.rival, action.isOpen));
        break;
      case '@transaction/add':
        // What has failed is on the chain, but its coins have stayed with the user.
        for (const { type, txid } of action.transactions)
          dispatch(type === 'failed' ? moveTradePayment(txid) : reclaimTradePayment(txid));
        break;
      case '@account/create':
      case '@coinmarket-buy/set_is_from_redirect':
      case '@coinmarket-sell/set_is_from_redirect':
        dispatch(showReturnedAccount());
    }
    return result;
  };
