/*
 * Acts on actions that change which accounts exist, which backends they use or which of them is
 * shown. The state is captured before the reducers run, and once they are through, a thunk
 * compares it with the new one to subscribe, apply backends, dispose of forms and, last, recompute
 * the selected account. Transactions of a new account and the removal of a forgotten device's
 * accounts are dispatched ahead of the action itself.
 */
import type { AppAction } from '../actions/AppAction.ts';
import {
  applyCustomBackends,
  resubscribeAfterRemoval,
  subscribeBlockchain,
} from '../actions/account/backendActions.ts';
import { recomputeSelectedAccount } from '../actions/account/recomputeSelectedAccount.ts';
import { refreshReceivers } from '../actions/account/refreshReceivers.ts';
import { addTransactions } from '../actions/account/transactionActions.ts';
import { openModal } from '../actions/modal/modalActions.ts';
import type { Thunk } from '../actions/Thunk.ts';
import type { AppState } from '../state/AppState.ts';
import { findAccount } from '../utils/account/findAccounts.ts';
import { buildUrl } from '../utils/router/buildUrl.ts';
import type { AppMiddleware } from './Middleware.ts';

const DISPOSALS = [
  '@account/dispose',
  '@send/dispose',
  '@receive/dispose',
  '@coinmarket-buy/dispose',
] as const;

const leavesAccount = (action: AppAction, before: AppState, { router }: AppState): boolean => {
  switch (action.type) {
    case '@orvel/select-device':
      return true;
    case '@orvel/forget-device': {
      const { account } = before.wallet.selectedAccount;
      return !!account && account.deviceState === action.payload.state;
    }
    case '@router/location-change':
      if (before.router.app !== 'wallet') return false;
      // Inside the wallet a new hash is enough, so going from '#/btc/0' to '#/btc/1' counts as
      // leaving. Outside it, a foreground app laid over the page doesn't count, while a missing
      // route does.
      return router.app === 'wallet' ? router.hash !== before.router.hash : !router.route?.isForegroundApp;
    default:
      return false;
  }
};

/** The way back to the page that listens to the voucher shop is no leaving. */
const leavesSpend = ({ router, wallet }: AppState): boolean => {
  const { showLeaveModal, spendAccount } = wallet.coinmarket.sell;
  return showLeaveModal && router.url !== buildUrl('wallet-coinmarket-spend', spendAccount);
};

const respond =
  (action: AppAction, before: AppState): Thunk =>
  (dispatch, getState) => {
    const { router, wallet } = getState();
    const backends = before.wallet.settings.tallymoorUrls;
    const applyTo = (entries: typeof backends) => {
      // The set keeps a coin from being applied twice: two btc entries and one for ltc give two
      // dispatches.
      for (const coin of new Set(entries.map(({ coin }) => coin))) void dispatch(applyCustomBackends(coin));
    };

    switch (action.type) {
      case '@account/create':
      case '@account/update':
        void dispatch(subscribeBlockchain(action.payload.symbol));
        dispatch(
          refreshReceivers(action.payload, findAccount(action.payload, before.wallet.accounts)?.recent),
        );
        break;
      case '@account/remove':
        void dispatch(resubscribeAfterRemoval(action.payload));
        break;
      case '@wallet-settings/add-tallymoor-url':
      case '@wallet-settings/remove-tallymoor-url':
        applyTo([action.payload]);
        break;
      case '@wallet-settings/set-tallymoor-urls':
        // Old and new entries both count: if the list goes from btc to ltc, btc must be applied as
        // well, since it has just lost its entry.
        applyTo([...backends, ...wallet.settings.tallymoorUrls]);
        break;
      case '@wallet-settings/clear-tor-tallymoor-urls':
        applyTo(backends.filter(({ tor }) => tor));
        break;
      case '@router/location-change':
        if (router.route && leavesSpend(getState())) {
          dispatch(openModal({ type: 'coinmarket-leave-spend', routeToContinue: router.route.name }));
        }
        break;
    }
    if (leavesAccount(action, before, getState())) for (const type of DISPOSALS) dispatch({ type });
    dispatch(recomputeSelectedAccount(action));
  };

/** Ties the accounts to their wallets, their backends and the page that shows one of them. */
export const accountLifecycleMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const before = getState();
    if (action.type === '@orvel/forget-device') {
      const payload = before.wallet.accounts.filter(
        ({ deviceState }) => deviceState === action.payload.state,
      );
      // This runs through the whole chain and gets a response of its own, which resubscribes. The
      // state captured above still holds the selected account, so the check for leaving works even
      // after the removal.
      dispatch({ type: '@account/remove', payload });
    } else if (action.type === '@account/create') {
      dispatch(addTransactions(action.payload.history.transactions ?? [], action.payload, 1));
    }

    const finish = (result: unknown) => {
      // If the promise rejects, this is skipped: the rejection reaches the caller and no response
      // is dispatched.
      dispatch(respond(action, before));
      return result;
    };
    const result = next(action);
    // A running discovery holds the action back.
    return result instanceof Promise ? result.then(finish) : finish(result);
  };
