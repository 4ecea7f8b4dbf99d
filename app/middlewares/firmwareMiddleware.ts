import { resetReducer, setFirmwareStatus } from '../actions/firmware/firmwareActions.ts';
import { firmwareUpdate } from '../actions/firmware/installFirmware.ts';
import type { Thunk } from '../actions/Thunk.ts';
import type { AppDevice } from '../state/AppDevice.ts';
import type { AppState } from '../state/AppState.ts';
import { isAwaitingRestart, isSecondInstallationDue } from '../utils/firmware/firmwareStatus.ts';
import { isUpdatedDevice } from '../utils/firmware/isUpdatedDevice.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Ends the wait that follows an upload when the device is back. */
const followDevice =
  (device?: AppDevice): Thunk =>
  (dispatch, getState, { connect }) => {
    const { firmware, router } = getState();
    const { status } = firmware;
    if (status === 'unplug' && !device?.connected)
      return void dispatch(setFirmwareStatus('reconnect-in-normal'));
    if (!isAwaitingRestart(status) || !device?.connected || !device.features) return;

    if (device.mode === 'bootloader') {
      if (!isSecondInstallationDue(firmware)) return;
      console.warn('Device with intermediary firmware detected. Installing the latest update.');
      return void dispatch(firmwareUpdate());
    }
    if (!isUpdatedDevice(getState(), device)) return;

    if (device.firmware === 'valid' || (device.firmware === 'outdated' && router.app === 'firmware-custom')) {
      dispatch(setFirmwareStatus('done'));
    } else if (device.firmware === 'outdated' || device.firmware === 'required') {
      dispatch(setFirmwareStatus('partially-done'));
    } else {
      return;
    }
    void connect.getFeatures({ device: { path: device.path }, keepSession: false });
  };

/** After a failure, a device that comes with firmware in its bootloader may be another than the one that has left. */
const isStranger = ({ firmware }: AppState, device?: AppDevice) =>
  firmware.status === 'error' && device?.mode === 'bootloader' && device.firmware !== 'none';

/** The seed check was about one wallet, and says nothing of a device that takes its place. */
const isSwapped = (state: AppState, device?: AppDevice) =>
  (state.firmware.status === 'check-seed' || state.firmware.status === 'waiting-for-bootloader') &&
  !!device?.connected &&
  !!device.features &&
  !isUpdatedDevice(state, device);

/** Follows a device through the restarts of an update. */
export const firmwareMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const { app } = getState().router;
    const result = next(action);
    const { device } = getState().orvel;

    switch (action.type) {
      case '@firmware/set-update-status':
        // A bootloader tells neither who it is nor what it should get.
        if (device?.mode === 'bootloader') break;
        if (device && (action.payload === 'check-seed' || action.payload === 'waiting-for-bootloader')) {
          dispatch({ type: '@firmware/set-target-release', payload: device.firmwareRelease });
          dispatch({ type: '@firmware/remember-previous-device', payload: device });
        }
        // The device may have been quicker than the response.
        if (action.payload === 'unplug' || action.payload === 'wait-for-reboot')
          dispatch(followDevice(device));
        break;
      case '@orvel/select-device':
      case '@orvel/update-selected-device': {
        const { payload, type } = action;
        // The onboarding has a guard of its own against another device.
        const isOther =
          (app !== 'onboarding' && isSwapped(getState(), payload)) ||
          (type === '@orvel/select-device' && isStranger(getState(), payload));
        if (isOther) dispatch(resetReducer());
        else dispatch(followDevice(payload));
        break;
      }
      case '@orvel/app-changed':
        if (app === 'firmware' || app === 'firmware-custom' || app === 'onboarding') dispatch(resetReducer());
        break;
    }
    return result;
  };
