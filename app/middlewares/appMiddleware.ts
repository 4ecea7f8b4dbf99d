import type { ActionOf, ActionType, AppAction } from '../actions/AppAction.ts';
import { initBackends } from '../actions/account/initBackends.ts';
import { authConfirm } from '../actions/device/authConfirm.ts';
import { forgetDisconnectedDevices } from '../actions/device/forgetDisconnectedDevices.ts';
import { handleDeviceDisconnect, isWaitingApp } from '../actions/device/handleDeviceDisconnect.ts';
import { observeSelectedDevice } from '../actions/device/observeSelectedDevice.ts';
import { selectDevice } from '../actions/device/selectDevice.ts';
import {
  finishStart,
  followTor,
  readDatabase,
  runStartStep,
  startFromStorage,
} from '../actions/start/startUp.ts';
import type { Thunk } from '../actions/Thunk.ts';
import type { DeviceReport } from '../state/AppDevice.ts';
import type { AppName } from '../tables/ROUTES.ts';
import { getDeviceModel } from '../utils/device/deviceTraits.ts';
import { getFirstDeviceInstances } from '../utils/device/getFirstDeviceInstances.ts';
import { isAwaitingRestart } from '../utils/firmware/firmwareStatus.ts';
import { isUpdatedDevice } from '../utils/firmware/isUpdatedDevice.ts';
import { appForUrl } from '../utils/router/findRoute.ts';
import type { AppMiddleware } from './Middleware.ts';

type Responses = { [Type in ActionType]?: (action: ActionOf<Type>) => Thunk<unknown> };

/** A device that comes back during its update goes on with it; any other only fills a gap. */
const selectConnected =
  (device: DeviceReport): Thunk =>
  (dispatch, getState) => {
    const { devices, firmware, orvel, router } = getState();
    const { device: selected, lostDevice, unconfirmedWipe } = orvel;
    // The device may have been unplugged again while another selection waited.
    if (!devices.some(({ path }) => path === device.path)) return;
    const isAwaited = !lostDevice || lostDevice.id === device.id;
    if ((router.app === 'backup' || router.app === 'recovery') && !isAwaited) return;
    const isExpected =
      device.mode === 'bootloader'
        ? firmware.status === 'reconnect-in-normal' || firmware.status === 'waiting-for-bootloader'
        : isAwaitingRestart(firmware.status) && !!firmware.prevDevice;
    const isUpdating = !!device.features && isExpected && isUpdatedDevice(getState(), device);
    const isWiped = device.mode === 'initialize' && !!unconfirmedWipe && unconfirmedWipe === selected?.id;
    // The device may be that of a remembered wallet, after an update or a wipe that broke off.
    const isInNeed =
      (device.features?.firmware_present === false || isWiped) &&
      !!selected &&
      !selected.connected &&
      getDeviceModel(device) === getDeviceModel(selected);
    if (!selected || isInNeed || isUpdating) dispatch(selectDevice(device));
  };

/** Later, the selection has moved on to another device, or to none. */
const rememberLostDevice =
  ({ path }: DeviceReport): Thunk =>
  (dispatch, getState) => {
    const { router, orvel } = getState();
    const { device, lostDevice } = orvel;
    // A stranger that is unplugged again doesn't take the place of the first.
    if (isWaitingApp(router.app) && !lostDevice && device?.id && device.path === path)
      dispatch({ type: '@orvel/remember-lost-device', payload: device });
  };

/** An application that waits for its very device leaves a gap; in any other a known device fills it. */
const fillGap =
  (app: AppName): Thunk =>
  (dispatch, getState) => {
    const { devices, orvel } = getState();
    if (orvel.device || isWaitingApp(app)) return;
    const known = getFirstDeviceInstances(devices);
    const device = known.find(({ connected }) => connected) ?? known[0];
    if (device) dispatch(selectDevice(device));
  };

const BEFORE: Responses = {
  '@router/location-change':
    ({ url }) =>
    (dispatch, getState) => {
      const app = appForUrl(url);
      if (app !== getState().router.app) dispatch({ type: '@orvel/app-changed', payload: app });
    },
  'device-disconnect':
    ({ payload }) =>
    (dispatch) => {
      dispatch(rememberLostDevice(payload));
      dispatch(forgetDisconnectedDevices(payload));
    },
};

const AFTER: Responses = {
  '@orvel/init': () => runStartStep(readDatabase()),
  '@storage/loaded': ({ payload }) => runStartStep(startFromStorage(payload)),
  '@orvel/brenik-connect-initialized': () => runStartStep(initBackends()),
  '@blockchain/ready': () => runStartStep(finishStart()),
  '@orvel/tor-status': () => followTor(),

  'device-disconnect': ({ payload }) => handleDeviceDisconnect(payload),
  '@orvel/forget-device': ({ payload }) => handleDeviceDisconnect(payload),
  '@orvel/create-device-instance': ({ payload }) => selectDevice(payload),
  '@orvel/request-auth-confirm': () => authConfirm(),
};

const respond = (responses: Responses, action: AppAction): Thunk<unknown> | undefined =>
  (responses[action.type] as ((action: AppAction) => Thunk<unknown>) | undefined)?.(action);

/** Leads the start from step to step, follows devices as they come and go, and keeps one of them selected. */
export const appMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  /** The last of the selections that wait for a free device. Which device is missing is known once they are through. */
  let selection: Promise<void> | undefined;

  const followSelection = (result: Promise<unknown>) => {
    const turn: Promise<void> = Promise.allSettled([result]).then(() => {
      if (selection !== turn) return;
      selection = undefined;
      dispatch(fillGap(getState().router.app));
    });
    selection = turn;
  };

  const followConnected = async (device: DeviceReport) => {
    while (selection) await selection;
    dispatch(selectConnected(device));
  };

  return (next) => (action) => {
    const { router } = getState();
    const prepare = respond(BEFORE, action);
    if (prepare) dispatch(prepare);
    const result = next(action);
    const answer = respond(AFTER, action);
    if (answer) dispatch(answer);
    switch (action.type) {
      case 'device-connect':
      case 'device-connect_unacquired':
        void followConnected(action.payload);
        break;
      case '@orvel/select-device':
        if (result instanceof Promise) followSelection(result);
        break;
      case '@orvel/app-changed':
        // Whoever gives up waiting goes on with a device that is there.
        if (isWaitingApp(router.app)) dispatch(fillGap(action.payload));
        break;
    }
    dispatch(observeSelectedDevice(action.type));
    return result;
  };
};
