import type { ActionOf } from '../actions/AppAction.ts';
import { closeModalApp } from '../actions/router/closeModalApp.ts';
import { goto } from '../actions/router/goto.ts';
import type { AppState } from '../state/AppState.ts';
import { LOCK_ROUTER } from '../tables/LOCKS.ts';
import type { RouteName } from '../tables/ROUTES.ts';
import { findDeviceInstance } from '../utils/device/findDeviceInstance.ts';
import type { AppMiddleware, Next } from './Middleware.ts';

type Selection = ActionOf<'@orvel/select-device'>;

/** Where a newly selected device is set up, each step taking the place of the one before it. */
const getDestinations = ({ payload: device }: Selection, state: AppState): RouteName[] => {
  const { devices, orvel, router } = state;
  if (!device?.features || devices.length > 1) return [];
  const destinations: RouteName[] = [];
  // Without its device a remembered wallet can still be looked at.
  if (device.connected) {
    if (device.mode === 'initialize') destinations.push('onboarding-index');
    if (device.mode === 'bootloader' && device.features.firmware_present === false) {
      destinations.push('onboarding-index');
    } else if (device.firmware === 'required') {
      destinations.push('firmware-index');
    }
  }
  // The account in the address belongs to the device before.
  if (orvel.device && router.app === 'wallet' && router.params && router.route) {
    destinations.push(router.route.name);
  }
  return destinations;
};

/**
 * Leads a newly selected device to its set-up. The selection waits until the page has changed, so that
 * dispatching gives a promise; every other action is through when it returns.
 */
export const redirectMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) => {
    const redirect = async (action: Selection, destinations: RouteName[], passOn: Next) => {
      for (const name of destinations) await dispatch(goto(name));
      const { payload: device } = action;
      const { devices } = getState();
      // The device may have been unplugged meanwhile, or wiped: then another record stands for it.
      const current =
        device &&
        (findDeviceInstance(device, devices) ?? devices.find(({ path }) => !!path && path === device.path));
      return passOn({ ...action, payload: current });
    };

    return (action) => {
      if (action.type !== '@orvel/select-device') return Promise.resolve(next(action));
      const { orvel, router } = getState();
      if (orvel.locks.includes(LOCK_ROUTER)) {
        const result = Promise.resolve(next(action));
        if (!action.payload && router.app === 'switch-device') dispatch(closeModalApp());
        return result;
      }
      const destinations = getDestinations(action, getState());
      return destinations.length ? redirect(action, destinations, next) : Promise.resolve(next(action));
    };
  };
