import type { AppAction } from '../actions/AppAction.ts';
import type { Thunk } from '../actions/Thunk.ts';
import { updateGraphData } from '../actions/wallet/graphActions.ts';
import type { AppState } from '../state/AppState.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { isTxPending } from '../utils/transaction/txStatus.ts';
import type { AppMiddleware } from './Middleware.ts';

const isDiscovered = ({ orvel, wallet }: AppState) =>
  wallet.discovery.some(
    ({ deviceState, status }) => deviceState === orvel.device?.state && status === DiscoveryStatus.COMPLETED,
  );

const respond = (action: AppAction, state: AppState): Thunk<Promise<void>> | undefined => {
  switch (action.type) {
    case '@discovery/complete':
      return updateGraphData(state.wallet.accounts, { newAccountsOnly: true });
    case '@transaction/add': {
      const isNews = !action.page && action.transactions.some((transaction) => !isTxPending(transaction));
      return isNews && isDiscovered(state) ? updateGraphData([action.account]) : undefined;
    }
    case '@account/update-selected-account':
      return action.payload.account
        ? updateGraphData([action.payload.account], { newAccountsOnly: true })
        : undefined;
    default:
      return undefined;
  }
};

/** Loads the balance history of accounts when they are found, shown or changed. */
export const graphMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const result = next(action);
    const response = respond(action, getState());
    if (response) dispatch(response);
    return result;
  };
