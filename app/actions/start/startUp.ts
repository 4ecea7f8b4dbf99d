import type { AppState } from '../../state/AppState.ts';
import { sortByTimestamp } from '../../utils/device/sortDevices.ts';
import { routeForUrl } from '../../utils/router/findRoute.ts';
import { initAnalytics } from '../analytics/analyticsActions.ts';
import { toggleRememberDevice } from '../device/deviceActions.ts';
import { selectDevice } from '../device/selectDevice.ts';
import { checkMessageSystemConfig, MESSAGE_CHECK_INTERVAL } from '../messageSystem/messageSystemActions.ts';
import { fetchLocale } from '../orvel/fetchLocale.ts';
import { goto } from '../router/goto.ts';
import { loadStorage } from '../storage/loadStorage.ts';
import { openDatabase } from '../storage/openDatabase.ts';
import type { Thunk } from '../Thunk.ts';
import { enableTorBackends } from '../wallet/enableTorBackends.ts';
import { disableTorBackends } from '../wallet/walletSettingsActions.ts';
import { initConnect } from './initConnect.ts';

type Step = Thunk<Promise<unknown>>;

const describeFailure = (failure: unknown): string => {
  if (typeof failure === 'string') return failure;
  const { code, message } = failure as { code?: string; message: string };
  return code ? `${code}: ${message}` : message;
};

/** A step runs only while the application starts, and its failure ends the start. */
export const runStartStep =
  (step: Step): Step =>
  async (dispatch, getState) => {
    if (!getState().orvel.loading) return;
    try {
      await dispatch(step);
    } catch (failure) {
      dispatch({ type: '@orvel/error', error: describeFailure(failure) });
    }
  };

export const readDatabase = (): Step => async (dispatch) => {
  // The opening comes first because it may report the database as 'unreadable', on which
  // loadStorage returns without reading.
  await dispatch(openDatabase());
  await dispatch(loadStorage());
};

const selectStoredDevice = (): Thunk => (dispatch, getState) => {
  const { orvel, devices } = getState();
  if (orvel.device || !devices.length) return;
  // These were remembered for one run only.
  const forced = devices.filter(({ forceRemember, remember }) => forceRemember && remember);
  for (const device of forced) dispatch(toggleRememberDevice(device));
  // A device remembered for one run goes first, otherwise the first in the sorted order. The
  // sorting gets a copy, so the array in the state can't be reordered.
  dispatch(selectDevice(forced[0] ?? sortByTimestamp([...devices])[0]));
};

const watchMessageSystem = (): Thunk => (dispatch) => {
  setInterval(() => dispatch(checkMessageSystemConfig()), MESSAGE_CHECK_INTERVAL);
  // The interval fires for the first time only after its full length, so the first check is made
  // here.
  dispatch(checkMessageSystemConfig());
};

const takeInitialRoute =
  (): Step =>
  async (dispatch, getState, { history }) => {
    const route = routeForUrl(history.location.pathname);
    // A foreground app wins over the onboarding, even in the initial run. A path without a route
    // leads nowhere here.
    if (route?.isForegroundApp) await dispatch(goto(route.name));
    else if (route && getState().orvel.flags.initialRun) await dispatch(goto('onboarding-index'));
  };

export const startFromStorage =
  (stored: AppState): Step =>
  async (dispatch) => {
    dispatch(selectStoredDevice());
    dispatch(watchMessageSystem());
    await Promise.all([dispatch(fetchLocale(stored.orvel.settings.language)), dispatch(takeInitialRoute())]);
    await Promise.all([dispatch(initConnect()), dispatch(initAnalytics(stored.analytics))]);
  };

/** Gives the coins their onion servers while Tor runs, and their usual ones otherwise. */
export const followTor = (): Step => async (dispatch, getState) => {
  const { loaded, tor } = getState().orvel;
  if (loaded) await (tor ? dispatch(enableTorBackends()) : dispatch(disableTorBackends()));
};

export const finishStart =
  (): Step =>
  async (dispatch, getState, { history }) => {
    // A known app means that a route was already taken, which stays. Otherwise pathname
    // '/accounts' and hash '#/btc/0' give the url '/accounts#/btc/0'.
    if (getState().router.app === 'unknown') {
      const { pathname, hash } = history.location;
      dispatch({ type: '@router/location-change', url: pathname + hash });
    }
    dispatch({ type: '@orvel/ready' });
    performance.mark('ready');
    await dispatch(followTor());
  };
