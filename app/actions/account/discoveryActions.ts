/*
 * Keeps each wallet's discovery record in step with its coins, and ends a pass that is under way.
 * A pass has its promise in the record's running field, and that field steers the rest: an
 * interruption waits for the promise, a removal frees the device in the run's place, and a change
 * of capabilities leaves a running record alone. The set of coins comes from the settings,
 * narrowed by what the device lacks.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import type { AppState } from '../../state/AppState.ts';
import type { DiscoveryUpdate } from '../../state/wallet/DiscoveryRecord.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { filterEnabledNetworks } from '../../utils/discovery/buildDiscoveryBundle.ts';
import { calculateDiscoveryProgress } from '../../utils/discovery/calculateDiscoveryProgress.ts';
import { getDiscovery, getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';
import { isChanged } from '../../utils/isChanged.ts';
import { INTERRUPTED } from '../device/walletCalls.ts';
import { lockDevice } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';

export const updateDiscovery = (
  payload: DiscoveryUpdate,
  type: '@discovery/update' | '@discovery/stop' | '@discovery/complete' = '@discovery/update',
) => ({ type, payload });

/** Changes a record, and its progress with it. */
export const updateDiscoveryProgress =
  (changes: DiscoveryUpdate): Thunk =>
  (dispatch, getState) => {
    // The changes are laid over the stored record first, so that the progress is reckoned from the
    // new values and both reach the store in one action. A wallet without a record is skipped.
    const record = getDiscovery(getState(), changes.deviceState);
    if (!record) return;
    const progress = calculateDiscoveryProgress({ ...record, ...changes }, getState().wallet.accounts);
    dispatch(updateDiscovery({ ...changes, ...progress }));
  };

/**
 * Without a device only the settings count; with one, coins that it can't handle drop out.
 */
const getNetworks = ({ wallet }: AppState, device?: AppDevice): NetworkSymbol[] =>
  filterEnabledNetworks(wallet.settings.enabledNetworks, device?.unavailableCapabilities).map(
    ({ symbol }) => symbol,
  );

/** Does nothing for a wallet that has its record. */
export const createDiscovery =
  (deviceState: string, device: AppDevice): Thunk =>
  (dispatch, getState) => {
    const networks = getNetworks(getState(), device);
    // The total starts as the limit for each coin, so three coins begin at three times
    // MAX_ACCOUNTS; updates of the progress replace it.
    dispatch({
      type: '@discovery/create',
      payload: {
        deviceState,
        authConfirm: !device.useEmptyPassphrase,
        index: 0,
        status: DiscoveryStatus.IDLE,
        total: WALLET_CONSTANTS.MAX_ACCOUNTS * networks.length,
        bundleSize: 0,
        loaded: 0,
        failed: [],
        networks,
      },
    });
  };

/** A run that loses its record never comes to its stop, which would free the device. */
export const removeDiscovery =
  (deviceState: string): Thunk =>
  (dispatch, getState, { connect }) => {
    // Has to be read before the removal, which takes the running field away with the record.
    const wasRunning = !!getDiscovery(getState(), deviceState)?.running;
    dispatch({ type: '@discovery/remove', payload: { deviceState } });
    if (!wasRunning) return;
    dispatch(lockDevice(false));
    connect.cancel(INTERRUPTED);
  };

/** Stops the selected wallet's discovery, and waits until the device is free. */
export const interruptDiscovery =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const record = getDiscoveryForDevice(getState());
    if (!record?.running) return;
    const { deviceState, status, running } = record;
    if (status !== DiscoveryStatus.STOPPING) {
      dispatch({ type: '@discovery/interrupt', payload: { deviceState, status: DiscoveryStatus.STOPPING } });
      connect.cancel(INTERRUPTED);
    }
    // A second caller sends no second cancel, but waits for the same promise.
    await running.promise;
  };

/** Brings a wallet's search up to the coins that its device supports: new firmware may know more. */
export const followCapabilities =
  (device: AppDevice): Thunk =>
  (dispatch, getState) => {
    const record = getDiscoveryForDevice(getState());
    const networks = getNetworks(getState(), device);
    // A running pass keeps the coins that it began with.
    if (record && !record.running && isChanged(record.networks, networks))
      dispatch(updateDiscoveryProgress({ deviceState: record.deviceState, networks }));
  };

export const resetDiscoveryNetworks = (): Thunk => (dispatch, getState) => {
  const { wallet, devices } = getState();
  for (const record of wallet.discovery) {
    const networks = getNetworks(getState(), findAccountDevice(record, devices));
    // Each wallet is measured by its own device. Clearing the failures means that they no longer
    // count in the progress.
    dispatch(updateDiscoveryProgress({ deviceState: record.deviceState, networks, failed: [] }));
  }
};

export const removeAccountsOfDisabledNetworks = (): Thunk => (dispatch, getState) => {
  // No device is given, so accounts of a coin that is switched on stay even where a device lacks
  // it.
  const enabled = getNetworks(getState());
  const payload = getState().wallet.accounts.filter(({ symbol }) => !enabled.includes(symbol));
  if (payload.length) dispatch({ type: '@account/remove', payload });
};
