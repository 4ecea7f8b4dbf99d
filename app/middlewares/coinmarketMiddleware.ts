import { loadPartnerLists } from '../actions/trade/loadPartnerLists.ts';
import { showReturnedAccount } from '../actions/trade/showReturnedAccount.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Loads the partner's lists when a trade page asks for them, and finds the account to which a provider leads back. */
export const coinmarketMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    if (action.type === '@coinmarket-common/load_data') void dispatch(loadPartnerLists());
    const result = next(action);
    switch (action.type) {
      case '@account/create':
      case '@coinmarket-buy/set_is_from_redirect':
      case '@coinmarket-sell/set_is_from_redirect':
        dispatch(showReturnedAccount());
    }
    return result;
  };
