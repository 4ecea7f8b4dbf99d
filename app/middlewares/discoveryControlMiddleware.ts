import { UI } from '@orvel/connect';
import type { AppAction } from '../actions/AppAction.ts';
import {
  createDiscovery,
  followCapabilities,
  interruptDiscovery,
  removeAccountsOfDisabledNetworks,
  removeDiscovery,
  resetDiscoveryNetworks,
  updateDiscovery,
} from '../actions/account/discoveryActions.ts';
import { runDiscovery } from '../actions/account/runDiscovery.ts';
import { authorizeDevice } from '../actions/device/authorizeDevice.ts';
import { hasCalls, interruptCalls, type Place } from '../actions/device/walletCalls.ts';
import type { Thunk } from '../actions/Thunk.ts';
import type { AppState } from '../state/AppState.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { LOCK_DEVICE } from '../tables/LOCKS.ts';
import { findAccount } from '../utils/account/findAccounts.ts';
import { canOpenWallets } from '../utils/device/deviceTraits.ts';
import { findDeviceInstance } from '../utils/device/findDeviceInstance.ts';
import { isSameInstance } from '../utils/device/isSameDevice.ts';
import { buildDiscoveryBundle } from '../utils/discovery/buildDiscoveryBundle.ts';
import { getDiscoveryForDevice } from '../utils/discovery/getDiscovery.ts';
import { showsAccounts } from '../utils/discovery/showsAccounts.ts';
import { appForUrl } from '../utils/router/findRoute.ts';
import type { AppMiddleware } from './Middleware.ts';

/** How often a selection or a change of page stops what is under way. */
const MAX_ROUNDS = 3;

const getPlaceLeft = ({ type }: AppAction) => (type === '@orvel/select-device' ? 'wallet' : 'page');

const hasAccountsLeft = (state: AppState) => {
  const record = getDiscoveryForDevice(state);
  const unavailable = state.orvel.device?.unavailableCapabilities;
  return !!record && buildDiscoveryBundle(record, state.wallet.accounts, unavailable).length > 0;
};

/** Whether the selected wallet may have to be opened or searched since this action. */
const mayNeedDiscovery = (action: AppAction, before: AppState, now: AppState): boolean => {
  const { device } = now.orvel;
  const previous = before.orvel.device;
  if (now.router.app !== before.router.app || device?.state !== previous?.state) return true;
  if (canOpenWallets(device) && !canOpenWallets(previous)) return true;
  switch (action.type) {
    case '@orvel/select-device':
    case '@wallet-settings/change-networks':
    case '@account/change-visibility':
      return true;
    case '@account/update':
      // Money on the account behind the last one: there may be more behind that.
      return (
        action.payload.visible &&
        findAccount(action.payload, before.wallet.accounts)?.visible === false &&
        hasAccountsLeft(now)
      );
    case '@modal/open-user-context':
      // A payment shows the empty account that discovery has ended with; the next may be missing since then.
      return action.payload.type === 'add-account' && hasAccountsLeft(now);
    default:
      return false;
  }
};

/** Opens the selected wallet, or else finds its accounts. */
const goOn = (): Thunk => (dispatch, getState) => {
  const { device } = getState().orvel;
  if (!device?.state) return void dispatch(authorizeDevice());
  if (!canOpenWallets(device) || device.authFailed || device.authConfirm) return;
  // The wallet may have been opened on a page without accounts, or its firmware have learned new coins.
  if (getDiscoveryForDevice(getState())) dispatch(followCapabilities(device));
  else dispatch(createDiscovery(device.state, device));
  void dispatch(runDiscovery());
};

/**
 * While a page shows accounts, the selected wallet is opened and then searched, each as soon as its device is free.
 * Before another wallet is selected or that page is left, whatever ends with it has stopped, and nothing new begins.
 * Selections and changes of page that wait for this go through one by one, in the order in which they came.
 */
export const discoveryControlMiddleware: AppMiddleware =
  ({ dispatch, getState }, { connect }) =>
  (next) => {
    /** The last of the actions that wait. */
    let held: Promise<unknown> | undefined;
    /** There may be something to open or to find. */
    let isDue = false;

    const goOnIfFree = () => {
      const { orvel, router } = getState();
      if (!isDue || held || !showsAccounts(router.app) || orvel.locks.includes(LOCK_DEVICE)) return;
      isDue = false;
      dispatch(goOn());
    };

    const pass = (action: AppAction) => {
      const before = getState();
      const result = next(action);
      if (action.type === '@wallet-settings/change-networks') {
        dispatch(resetDiscoveryNetworks());
        dispatch(removeAccountsOfDisabledNetworks());
      } else if (action.type === '@orvel/receive-auth-confirm' && action.payload.state) {
        dispatch(updateDiscovery({ deviceState: action.payload.state, authConfirm: false }));
      }

      isDue ||= mayNeedDiscovery(action, before, getState());
      // One event may change the selected wallet several times.
      if (isDue) queueMicrotask(goOnIfFree);
      return result;
    };

    const stop = async (left: Place) => {
      const isBusy = () => !!getDiscoveryForDevice(getState())?.running || hasCalls(getState, left);
      // What ends may have begun the next thing, but nobody waits for a page that always tries again.
      for (let round = 0; round < MAX_ROUNDS && isBusy(); round++) {
        await dispatch(interruptDiscovery());
        await dispatch(interruptCalls(left));
      }
    };

    const hold = (action: AppAction) => {
      const place = getPlaceLeft(action);
      // An action that fails must not hold up the others.
      const stopped = held ? Promise.allSettled([held]).then(() => stop(place)) : stop(place);
      const turn: Promise<unknown> = stopped.then(() => {
        if (held === turn) held = undefined;
        isDue = true;
        if (action.type !== '@orvel/select-device') return pass(action);
        // The device may have changed, or gone, in the meantime.
        const payload = action.payload && findDeviceInstance(action.payload, getState().devices);
        return pass({ ...action, payload });
      });
      held = turn;
      return turn;
    };

    return (action) => {
      const { router, modal } = getState();
      const record = getDiscoveryForDevice(getState());
      const isRunning = record?.status === DiscoveryStatus.RUNNING;

      switch (action.type) {
        case '@orvel/forget-device':
          if (action.payload.state) dispatch(removeDiscovery(action.payload.state));
          if (isSameInstance(action.payload, getState().orvel.device))
            void dispatch(interruptCalls('wallet'));
          break;
        case 'ui-request_confirmation':
          if (!isRunning && router.route?.name !== 'wallet-coinmarket-exchange') break;
          connect.uiResponse({ type: UI.RECEIVE_CONFIRMATION, payload: true });
          return action;
        case 'ui-close_window':
          // Every pass ends with it, and would close what the user has opened.
          if (isRunning && modal.context === '@modal/context-user') return action;
          break;
        case '@orvel/select-device':
        case '@router/location-change': {
          const leaves = action.type === '@orvel/select-device' || !showsAccounts(appForUrl(action.url));
          // Nothing overtakes an action that waits.
          if (!held && !(leaves && record?.running) && !hasCalls(getState, getPlaceLeft(action))) break;
          return hold(action);
        }
      }
      return pass(action);
    };
  };
