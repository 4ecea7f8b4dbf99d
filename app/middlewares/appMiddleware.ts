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
import type { AppDevice, DeviceReport } from '../state/AppDevice.ts';
import { getFirstDeviceInstances } from '../utils/device/getFirstDeviceInstances.ts';
import { isAwaitingRestart } from '../utils/firmware/firmwareStatus.ts';
import { appForUrl } from '../utils/router/findRoute.ts';
import type { AppMiddleware } from './Middleware.ts';

type Responses = { [Type in ActionType]?: (action: ActionOf<Type>) => Thunk<unknown> };

/**
 * A device that comes back during its update goes on with it; any other only fills a gap.
 * @param missing the device that the open application has lost
 */
const selectConnected =
  (device: DeviceReport, missing?: DeviceReport): Thunk =>
  (dispatch, getState) => {
    const { orvel, firmware, router } = getState();
    const isAwaited = !missing?.id || missing.id === device.id;
    if ((router.app === 'backup' || router.app === 'recovery') && !isAwaited) return;
    const isUpdating =
      !!device.features &&
      device.mode === 'bootloader' &&
      (firmware.status === 'reconnect-in-normal' || firmware.status === 'waiting-for-bootloader');
    const isUpdated =
      isAwaitingRestart(firmware.status) && !!device.id && device.id === firmware.prevDevice?.id;
    if (!orvel.device || isUpdating || isUpdated) dispatch(selectDevice(device));
  };

const findPresentDevice = (devices: AppDevice[]) => {
  const known = getFirstDeviceInstances(devices);
  return known.find(({ connected }) => connected) ?? known[0];
};

const BEFORE: Responses = {
  '@router/location-change':
    ({ url }) =>
    (dispatch, getState) => {
      const app = appForUrl(url);
      if (app !== getState().router.app) dispatch({ type: '@orvel/app-changed', payload: app });
    },
  'device-disconnect': ({ payload }) => forgetDisconnectedDevices(payload),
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
export const appMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) => {
    /** The selected device that was unplugged last. */
    let missing: DeviceReport | undefined;
    return (action) => {
      const { orvel, router } = getState();
      const prepare = respond(BEFORE, action);
      if (prepare) dispatch(prepare);
      const result = next(action);
      const answer = respond(AFTER, action);
      if (answer) dispatch(answer);
      switch (action.type) {
        case 'device-disconnect':
          if (orvel.device?.path === action.payload.path) missing = action.payload;
          break;
        case 'device-connect':
        case 'device-connect_unacquired':
          dispatch(selectConnected(action.payload, missing));
          break;
        case '@orvel/app-changed':
          // Whoever gives up waiting goes on with a device that is there.
          if (isWaitingApp(router.app) && !isWaitingApp(action.payload) && !orvel.device)
            dispatch(selectDevice(findPresentDevice(getState().devices)));
          break;
      }
      dispatch(observeSelectedDevice(action.type));
      return result;
    };
  };
