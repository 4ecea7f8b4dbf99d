/*
 * Makes sure that a device takes passphrases, asking as little of it as possible: it is unlocked
 * only if its setting is unknown, and changed only if the setting is off.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import { isFeatureKnown } from '../../utils/device/deviceTraits.ts';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { unlockDevice } from './unlockDevice.ts';
import { showFailure } from './walletCalls.ts';

/** Turns passphrases on, unless they are. Gives whether the device takes them now. */
export const enablePassphrase =
  (device: AppDevice): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    // Unknown isn't the same as off: a locked device may keep the setting to itself.
    const isKnown = !!device.features && isFeatureKnown(device.features, 'passphrase_protection');
    if (!isKnown && !(await dispatch(unlockDevice(device)))) return false;
    // Unlocking can renew the record in the state, while `device` remains the one handed in.
    const { features } = findDeviceInstance(device, getState().devices) ?? device;
    if (features?.passphrase_protection) return true;

    const response = await connect.applySettings({ device: { path: device.path }, use_passphrase: true });
    if (response.success) dispatch(addToast({ type: 'settings-applied' }));
    else dispatch(showFailure(response.payload.error));
    return response.success;
  };
