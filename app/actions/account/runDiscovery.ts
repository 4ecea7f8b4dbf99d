import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { buildDiscoveryBundle } from '../../utils/discovery/buildDiscoveryBundle.ts';
import { getDiscovery, getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';
import { showsAccounts } from '../../utils/discovery/showsAccounts.ts';
import { INTERRUPTED, nameWallet } from '../device/walletCalls.ts';
import { fetchMissingMetadata } from '../labeling/fetchMetadata.ts';
import { areLabelsPending, startMetadata } from '../labeling/initMetadata.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { updateDiscovery, updateDiscoveryProgress } from './discoveryActions.ts';
import { type DiscoveryRun, type Failure, runDiscoveryPass } from './runDiscoveryPass.ts';

const { RUNNING, STOPPED, COMPLETED } = DiscoveryStatus;

const reportError = (error: string) => addToast({ type: 'discovery-error', error });

/** Passes until nothing is left, the run is interrupted or a call fails; then the device's session ends. */
const runPasses =
  (run: DiscoveryRun, deviceState: string, hasSession: boolean): Thunk<Promise<Failure | undefined>> =>
  async (dispatch, getState, { connect }) => {
    let isOpen = hasSession;
    let failure: Failure | undefined;
    for (let record = run.getRecord(); record; record = run.getRecord()) {
      const { devices, wallet } = getState();
      const device = findAccountDevice(record, devices);
      const bundle =
        record.status === RUNNING && !failure
          ? buildDiscoveryBundle(record, wallet.accounts, device?.unavailableCapabilities)
          : [];
      if (bundle.length) {
        isOpen = true;
        dispatch(updateDiscovery({ deviceState, bundleSize: bundle.length }));
        failure = await dispatch(runDiscoveryPass(run, bundle));
        // A hidden wallet is asked for its label key only once its passphrase has proved right.
        const now = run.getRecord();
        if (
          !failure &&
          now?.status === RUNNING &&
          !now.authConfirm &&
          areLabelsPending(getState, deviceState)
        )
          await dispatch(startMetadata());
      } else if (isOpen && device?.connected) {
        // The loop goes on: the user may add a coin or an account even now.
        isOpen = false;
        await connect.getFeatures({ ...run.params, keepSession: false });
      } else {
        break;
      }
    }
    return failure;
  };

/** Finds the accounts of the selected wallet. The device is locked from the start to the stop or completion. */
export const runDiscovery = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { device } = getState().orvel;
  const before = getDiscoveryForDevice(getState());
  if (!device) return dispatch(reportError('Device not found'));
  if (device.authConfirm) return dispatch(reportError('Device auth confirmation needed'));
  if (!before) return dispatch(reportError('Discovery not found'));
  if (before.running) return before.running.promise;

  const { deviceState } = before;
  if (!before.authConfirm && areLabelsPending(getState, deviceState)) {
    await dispatch(startMetadata());
    // The device or the user may have gone, or another run have started, while the device was asked.
    const { orvel, router } = getState();
    const isShown = orvel.device?.state === deviceState && showsAccounts(router.app);
    return isShown && !areLabelsPending(getState, deviceState) ? dispatch(runDiscovery()) : undefined;
  }

  const accountCount = getState().wallet.accounts.length;
  dispatch({ type: '@discovery/start', payload: { deviceState, status: RUNNING } });
  const running = getDiscovery(getState(), deviceState)?.running;
  const run: DiscoveryRun = {
    params: nameWallet(device),
    getRecord: () => {
      // A wallet that is forgotten and opened again has a run of its own.
      const record = getDiscovery(getState(), deviceState);
      return record?.running === running ? record : undefined;
    },
  };

  // The authorisation leaves its session open for the first run.
  const failure = await dispatch(runPasses(run, deviceState, before.status === DiscoveryStatus.IDLE)).catch(
    (error: Error): Failure => ({ error: error.message }),
  );
  const record = run.getRecord();
  if (!record) return;

  if (failure || record.status !== RUNNING) {
    const error = failure?.error === INTERRUPTED ? undefined : failure?.error;
    const reason = error === undefined ? {} : { error, errorCode: failure?.code };
    dispatch(updateDiscovery({ deviceState, status: STOPPED, ...reason }, '@discovery/stop'));
    if (error !== undefined) dispatch(reportError(error));
    return;
  }
  if (record.authConfirm && before.status !== COMPLETED) {
    if (!getState().orvel.device?.connected) {
      // Its passphrase is confirmed when the device is back.
      dispatch(updateDiscovery({ deviceState, status: STOPPED }, '@discovery/stop'));
      return;
    }
    dispatch({ type: '@orvel/request-auth-confirm' });
  }
  const hasNewAccounts = before.status !== COMPLETED || getState().wallet.accounts.length !== accountCount;
  void dispatch(fetchMissingMetadata(deviceState, hasNewAccounts));
  dispatch(updateDiscovery({ deviceState, status: COMPLETED }, '@discovery/complete'));
};

/** Tries again what has failed. */
export const restartDiscovery = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const record = getDiscoveryForDevice(getState());
  if (!record) return;
  dispatch(updateDiscoveryProgress({ deviceState: record.deviceState, failed: [] }));
  await dispatch(runDiscovery());
};
