import { loadPartnerLists } from '../actions/trade/loadPartnerLists.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Loads the partner's lists when a trade page asks for them. */
export const coinmarketMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    if (action.type === '@coinmarket-common/load_data') void dispatch(loadPartnerLists());
    return next(action);
  };
