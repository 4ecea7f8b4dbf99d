import type { AppDevice, DeviceMetadata } from '../../state/AppDevice.ts';
import type { AppState } from '../../state/AppState.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { deriveFileKeys, MASTER_KEY_REQUEST } from '../../utils/labeling/labelKeys.ts';
import { INTERRUPTED, nameWallet } from '../device/walletCalls.ts';
import { openDeferredModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { fetchMetadata } from './fetchMetadata.ts';
import { getSession } from './labelingSession.ts';
import { MetadataErrorMessage, setAccountMetadataKey, setEditing } from './metadataActions.ts';

const REFUSALS = new Set<unknown>(['Failure_ActionCancelled', 'Failure_PinCancelled', 'Method_Cancel']);

/** Asks the device for the wallet's master key. A refusal switches labeling off, a mere failure doesn't. */
const setDeviceMetadataKey =
  (device: AppDevice, deviceState: string): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const setMetadata = (metadata: DeviceMetadata) =>
      dispatch({ type: '@metadata/set-device-metadata', payload: { deviceState, metadata } });
    const response = await connect.cipherKeyValue({ ...nameWallet(device), ...MASTER_KEY_REQUEST });
    if (!response.success) {
      const { code, error } = response.payload;
      if (error === INTERRUPTED) return;
      if (REFUSALS.has(code)) {
        setMetadata({ status: 'cancelled' });
        dispatch({ type: '@metadata/disable' });
      } else {
        getSession(getState).failedRequests.add(deviceState);
        dispatch(addToast({ type: 'error', error: `${MetadataErrorMessage.LOAD}: ${error}` }));
      }
      return;
    }
    if (!getState().metadata.enabled) dispatch({ type: '@metadata/enable' });
    const key = response.payload.value;
    const [address = ''] = deviceState.split('@');
    setMetadata({ status: 'enabled', key, ...deriveFileKeys(key, address) });
  };

const setUp =
  (device: AppDevice, deviceState: string, force: boolean): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const getStatus = () => findAccountDevice({ deviceState }, getState().devices)?.metadata.status;
    if (!getState().metadata.enabled) dispatch({ type: '@metadata/enable' });

    const needsKey = getStatus() === 'disabled' || (getStatus() === 'cancelled' && force && device.connected);
    if (!needsKey && getStatus() !== 'enabled') return false;
    if (!needsKey && getState().metadata.provider) return true;
    dispatch({ type: '@metadata/set-initiating', payload: true });

    if (needsKey) {
      const { keyRequests } = getSession(getState);
      const request = dispatch(setDeviceMetadataKey(device, deviceState));
      keyRequests.set(deviceState, request);
      await request.finally(() => keyRequests.delete(deviceState));
      if (getStatus() !== 'enabled') return false;
    }
    for (const account of getState().wallet.accounts.filter((known) => known.deviceState === deviceState))
      dispatch({ type: '@metadata/account-add', payload: dispatch(setAccountMetadataKey(account)) });

    if (!getState().metadata.provider && !(await dispatch(openDeferredModal({ type: 'metadata-provider' }))))
      return false;
    await dispatch(fetchMetadata(deviceState));
    // A sign-in that has ended disconnects.
    return !!getState().metadata.provider;
  };

/**
 * Gets what labels of the selected wallet need: its key, a provider, and the first load. Tells whether it did.
 * @param force asks again after the user has refused on the device
 */
export const initMetadata =
  (force = false): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { device } = getState().orvel;
    const deviceState = device?.state;
    if (!device || !deviceState) return false;
    const { setUps, keyRequests } = getSession(getState);
    const running = setUps.get(deviceState);
    // One that still waits for the drive may be of a wallet that was closed, and has been opened again without its key.
    const hasKey = findAccountDevice({ deviceState }, getState().devices)?.metadata.status === 'enabled';
    if (running !== undefined && (hasKey || keyRequests.has(deviceState))) return running;

    const result = dispatch(setUp(device, deviceState, force));
    setUps.set(deviceState, result);
    try {
      if (!(await result)) dispatch(setEditing());
      return result;
    } finally {
      if (setUps.get(deviceState) === result) setUps.delete(deviceState);
      if (!setUps.size) dispatch({ type: '@metadata/set-initiating', payload: false });
    }
  };

/** A device that was plugged in may give the keys that it has failed to give before. */
export const allowKeyRequests = (): Thunk => (_dispatch, getState) =>
  getSession(getState).failedRequests.clear();

/** Labeling is on, and this wallet hasn't been asked for its key since its device was plugged in. */
export const areLabelsPending = (getState: () => AppState, deviceState: string): boolean =>
  getState().metadata.enabled &&
  !getSession(getState).failedRequests.has(deviceState) &&
  findAccountDevice({ deviceState }, getState().devices)?.metadata.status === 'disabled';

/** Starts the set-up, and ends once the device is free again: accounts don't wait for a slow drive. */
export const startMetadata = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  void dispatch(initMetadata());
  await getSession(getState).keyRequests.get(getState().orvel.device?.state ?? '');
};
