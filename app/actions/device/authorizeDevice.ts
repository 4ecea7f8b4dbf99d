import type { AppDevice } from '../../state/AppDevice.ts';
import { canOpenWallets } from '../../utils/device/deviceTraits.ts';
import { findDeviceInstance } from '../../utils/device/findDeviceInstance.ts';
import { openModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import { lockDevice } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';
import { updatePassphraseMode } from './deviceActions.ts';
import { INTERRUPTED, nameWallet } from './walletCalls.ts';

/** What two records of one wallet have in common: the rest is their instance. */
const getWallet = (state?: string) => state?.split(':')[0];

/**
 * A device that is locked when it is plugged in doesn't tell whether it takes passphrases. One that opens a
 * wallet without asking for any has opened its standard wallet.
 */
const isOpenedWithoutPassphrase = ({ useEmptyPassphrase, walletNumber, features }: AppDevice) =>
  !useEmptyPassphrase && !walletNumber && !features?.passphrase_protection;

const openWallet =
  (device: AppDevice): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    const { instance } = device;
    const response = await connect.getDeviceState({ ...nameWallet(device), keepSession: true });
    // The wallet is opened when the user comes back to it.
    if (!response.success && response.payload.error === INTERRUPTED) return false;
    const state = response.success ? response.payload.state : undefined;
    if (!response.success || !state) {
      const error = response.success ? 'The device has not told its wallet' : response.payload.error;
      await dispatch({ type: '@orvel/auth-failed', payload: device });
      dispatch(addToast({ type: 'auth-failed', error }));
      return false;
    }

    const opened = findDeviceInstance(device, getState().devices);
    if (opened && isOpenedWithoutPassphrase(opened)) await dispatch(updatePassphraseMode(device, false));

    const { devices } = getState();
    const duplicate = devices.find(
      (other) => other.instance !== instance && getWallet(other.state) === getWallet(state),
    );
    if (duplicate) {
      // The empty passphrase opens the standard wallet: the one that was open before is it.
      if (findDeviceInstance(device, devices)?.useEmptyPassphrase) {
        await dispatch(updatePassphraseMode(duplicate, false));
        await dispatch(updatePassphraseMode(device, true));
      }
      await dispatch(openModal({ type: 'passphrase-duplicate', device, duplicate }));
      return false;
    }

    await dispatch({ type: '@orvel/auth-device', payload: device, state });
    return true;
  };

/** Opens the selected wallet on its device. Gives whether it is open now. */
export const authorizeDevice = (): Thunk<Promise<boolean>> => async (dispatch, getState) => {
  const { device } = getState().orvel;
  if (!device || device.state || !canOpenWallets(device)) return false;
  // The device itself is free a moment before its answer has reached the state.
  dispatch(lockDevice(true));
  try {
    return await dispatch(openWallet(device));
  } finally {
    dispatch(lockDevice(false));
  }
};
