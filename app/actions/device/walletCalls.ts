import type { CommonParams } from '@orvel/connect';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { AppState } from '../../state/AppState.ts';
import { addToast } from '../notifications/addNotification.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';

/** What a call ends with: a page that shows its result, or the selection of its wallet. */
export type Place = 'page' | 'wallet';

/** The reason with which a call fails that ends because the user has left. */
export const INTERRUPTED = 'discovery_interrupted';

/** The running calls, each with the place that it belongs to. */
const getCalls = perStore(() => new Map<Promise<unknown>, Place>());

/** The parameters by which a call finds its wallet. */
export const nameWallet = ({
  path,
  instance,
  state,
  useEmptyPassphrase,
}: AppDevice): Pick<CommonParams, 'device' | 'useEmptyPassphrase'> => ({
  device: { path, instance, state },
  useEmptyPassphrase,
});

/** Lets a device's call go on for as long as the user stays. */
export const followCall =
  (call: Promise<unknown>, place: Place): Thunk =>
  (_dispatch, getState) => {
    const calls = getCalls(getState);
    const end = () => void calls.delete(call);
    calls.set(call, place);
    call.then(end, end);
  };

type FailureToast = 'error' | 'sign-message-error' | 'verify-message-error' | 'verify-address-error';

/** Shows why a call has failed, unless it ended because the user left. */
export const showFailure =
  (error: string, type: FailureToast = 'error'): Thunk =>
  (dispatch) => {
    if (error !== INTERRUPTED) dispatch(addToast({ type, error }));
  };

const findCalls = (getState: () => AppState, left: Place) =>
  [...getCalls(getState)].filter(([, place]) => left === 'wallet' || place === left).map(([call]) => call);

/** Whether a call would end if the user left. */
export const hasCalls = (getState: () => AppState, left: Place): boolean =>
  findCalls(getState, left).length > 0;

/** Ends the calls of the place that the user leaves, and waits until the device is free. */
export const interruptCalls =
  (left: Place): Thunk<Promise<void>> =>
  async (_dispatch, getState, { connect }) => {
    const calls = findCalls(getState, left);
    if (calls.length) connect.cancel(INTERRUPTED);
    await Promise.allSettled(calls);
  };
