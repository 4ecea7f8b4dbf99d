import type { AppAction } from '../actions/AppAction.ts';
import type { Thunk } from '../actions/Thunk.ts';
import { loadMissingHistories, updateGraphData } from '../actions/wallet/graphActions.ts';
import type { AppState } from '../state/AppState.ts';
import type { Account, AccountIdentity } from '../state/wallet/Account.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { getAccountKey, isSameAccount } from '../utils/account/accountIdentity.ts';
import { isTxPending } from '../utils/transaction/txStatus.ts';
import type { AppMiddleware } from './Middleware.ts';

const isDiscovered = ({ orvel, wallet }: AppState) =>
  wallet.discovery.some(
    ({ deviceState, status }) => deviceState === orvel.device?.state && status === DiscoveryStatus.COMPLETED,
  );

/** The end of a discovery loads only the graphs that are missing, so one that exists can't wait for it. */
const reload = (account: Account, changed: readonly WalletTransaction[], state: AppState) => {
  if (changed.every(isTxPending)) return undefined;
  const hasGraph = state.wallet.graph.data.some((entry) => isSameAccount(entry.account, account));
  return hasGraph || isDiscovered(state) ? updateGraphData([account]) : undefined;
};

/** An answer that takes too long costs the coin its connection, and mustn't do so at every connect. */
const MAX_FAILURES = 3;

const getKey = ({ descriptor, symbol, deviceState }: AccountIdentity) =>
  getAccountKey(descriptor, symbol, deviceState);

/** @param failures how often in a row the history of an account couldn't be loaded, by the account's key */
const respond = (
  action: AppAction,
  state: AppState,
  failures: Map<string, number>,
): Thunk<Promise<void>> | undefined => {
  switch (action.type) {
    case '@graph/account-graph-success':
      failures.delete(getKey(action.payload.account));
      return undefined;
    case '@graph/account-graph-fail': {
      const key = getKey(action.payload.account);
      failures.set(key, (failures.get(key) ?? 0) + 1);
      return undefined;
    }
    case '@discovery/complete':
      return updateGraphData(state.wallet.accounts, { newAccountsOnly: true });
    case '@blockchain/connected':
      return loadMissingHistories(
        action.payload.toLowerCase(),
        (account) => (failures.get(getKey(account)) ?? 0) < MAX_FAILURES,
      );
    case '@transaction/add':
      return action.page ? undefined : reload(action.account, action.transactions, state);
    case '@transaction/remove':
      return reload(action.account, action.txs, state);
    case '@account/update-selected-account':
      return action.payload.account
        ? updateGraphData([action.payload.account], { newAccountsOnly: true })
        : undefined;
    default:
      return undefined;
  }
};

/** Loads the balance history of accounts when they are found, shown or changed. */
export const graphMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  const failures = new Map<string, number>();
  return (next) => (action) => {
    const result = next(action);
    const response = respond(action, getState(), failures);
    if (response) dispatch(response);
    return result;
  };
};
