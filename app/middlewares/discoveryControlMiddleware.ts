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
import { hasCalls, interruptCalls } from '../actions/device/walletCalls.ts';
import type { Thunk } from '../actions/Thunk.ts';
import type { AppState } from '../state/AppState.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { LOCK_DEVICE } from '../tables/LOCKS.ts';
import type { AppName } from '../tables/ROUTES.ts';
import { findAccount, findAccountDevice } from '../utils/account/findAccounts.ts';
import { findDeviceInstance } from '../utils/device/findDeviceInstance.ts';
import { isSameInstance } from '../utils/device/isSameDevice.ts';
import { buildDiscoveryBundle } from '../utils/discovery/buildDiscoveryBundle.ts';
import { selectDiscovery } from '../utils/discovery/findDiscovery.ts';
import { appForUrl } from '../utils/router/findRoute.ts';
import type { AppMiddleware } from './Middleware.ts';

const getPlaceLeft = ({ type }: AppAction) => (type === '@orvel/select-device' ? 'wallet' : 'page');

const showsAccounts = (app: AppName) => app === 'wallet' || app === 'dashboard';

/** Runs the selected wallet's discovery, if its device is ready for it. */
const startDiscovery = (): Thunk => (dispatch, getState) => {
  const { device } = getState().orvel;
  if (!device?.state || !device.connected || device.authFailed || device.authConfirm) return;
  // The device goes on with its seed check first.
  if (device.features?.recovery_mode) return;
  // The wallet may have been opened on a page without accounts, or its firmware have learned new coins.
  if (selectDiscovery(getState())) dispatch(followCapabilities(device));
  else dispatch(createDiscovery(device.state, device));
  const status = selectDiscovery(getState())?.status;
  if (status !== DiscoveryStatus.RUNNING && status !== DiscoveryStatus.STOPPING)
    void dispatch(runDiscovery());
};

/** A payment shows the empty account that discovery has ended with; the next may be missing since then. */
const findNextAccounts = (): Thunk => (dispatch, getState) => {
  const { orvel, wallet } = getState();
  const record = selectDiscovery(getState());
  if (!record || orvel.locks.includes(LOCK_DEVICE)) return;
  const unavailable = orvel.device?.unavailableCapabilities;
  if (buildDiscoveryBundle(record, wallet.accounts, unavailable).length) dispatch(startDiscovery());
};

const respond =
  (action: AppAction, before: AppState): Thunk =>
  (dispatch, getState) => {
    if (action.type === '@wallet-settings/change-networks') {
      dispatch(resetDiscoveryNetworks());
      dispatch(removeAccountsOfDisabledNetworks());
    } else if (action.type === '@orvel/receive-auth-confirm' && action.payload.state) {
      dispatch(updateDiscovery({ deviceState: action.payload.state, authConfirm: false }));
    }

    const { orvel, router, devices } = getState();
    // The router still has the old application when the new one is announced.
    if (!showsAccounts(action.type === '@orvel/app-changed' ? action.payload : router.app)) return;
    const { device } = orvel;
    const previous = before.orvel.device;

    switch (action.type) {
      case '@orvel/app-changed':
      case '@orvel/select-device':
        dispatch(startDiscovery());
        break;
      case '@orvel/update-selected-device': {
        const hasEndedCheck = !!previous?.features?.recovery_mode && !device?.features?.recovery_mode;
        if ((!previous?.features || hasEndedCheck) && device?.features) void dispatch(authorizeDevice());
        // The selected copy gets its state only after "@orvel/auth-device" is through.
        if (!previous?.connected || !previous.state || hasEndedCheck) dispatch(startDiscovery());
        break;
      }
      case '@orvel/auth-device': {
        const opened = findAccountDevice({ deviceState: action.state }, devices);
        dispatch(createDiscovery(action.state, opened ?? action.payload));
        break;
      }
      case '@account/update':
        // Money on the account behind the last one: there may be more behind that.
        if (action.payload.visible && findAccount(action.payload, before.wallet.accounts)?.visible === false)
          dispatch(findNextAccounts());
        break;
      case '@modal/open-user-context':
        if (action.payload.type === 'add-account') dispatch(findNextAccounts());
        break;
      case '@wallet-settings/change-networks':
      case '@account/change-visibility':
        dispatch(startDiscovery());
        break;
    }
  };

/** Opens wallets and finds their accounts while those are shown, and stops before the user goes elsewhere. */
export const discoveryControlMiddleware: AppMiddleware =
  ({ dispatch, getState }, { connect }) =>
  (next) => {
    /** The last of the actions that wait for a discovery to stop. */
    let held: Promise<unknown> | undefined;
    /** The selected wallet is opened as soon as its device is free and a page shows accounts. */
    let isOpeningDue = false;

    const pass = (action: AppAction) => {
      const before = getState();
      const result = next(action);
      const { orvel, router } = getState();
      if (action.type === '@orvel/select-device' || router.app !== before.router.app) isOpeningDue = true;
      // An action that waits may select another wallet, or open another page.
      if (isOpeningDue && !held && !orvel.locks.includes(LOCK_DEVICE) && showsAccounts(router.app)) {
        isOpeningDue = false;
        void dispatch(authorizeDevice());
      }
      dispatch(respond(action, before));
      return result;
    };

    const hold = (action: AppAction) => {
      // One that fails must not hold up the others.
      const turn: Promise<unknown> = Promise.allSettled([held])
        .then(() => dispatch(interruptDiscovery()))
        .then(() => dispatch(interruptCalls(getPlaceLeft(action))))
        .then(() => {
          if (held === turn) held = undefined;
          const { devices } = getState();
          const result = pass(
            action.type === '@orvel/select-device'
              ? // The device may have changed, or gone, in the meantime.
                { ...action, payload: action.payload && findDeviceInstance(action.payload, devices) }
              : action,
          );
          // The user may have turned back before the discovery had stopped.
          if (!held && showsAccounts(getState().router.app)) dispatch(startDiscovery());
          return result;
        });
      held = turn;
      return turn;
    };

    return (action) => {
      const { router, modal } = getState();
      const record = selectDiscovery(getState());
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
          if (!held && !(leaves && record?.running) && !dispatch(hasCalls(getPlaceLeft(action)))) break;
          if (!held) void dispatch(interruptDiscovery());
          return hold(action);
        }
      }
      return pass(action);
    };
  };
