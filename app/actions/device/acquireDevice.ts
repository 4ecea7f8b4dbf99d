import type { AppDevice } from '../../state/AppDevice.ts';
import { addToast } from '../notifications/addNotification.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';

/** The paths of the devices that are being taken. */
const getPending = perStore(() => new Set<string>());

/** Takes a device, the selected one unless another is given, from whoever uses it. */
export const acquireDevice =
  (requested?: AppDevice): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const device = requested ?? getState().orvel.device;
    const pending = getPending(getState);
    // A second click would meet the call of the first.
    if (!device || pending.has(device.path)) return;
    const { path } = device;
    pending.add(path);
    const response = await connect
      .getFeatures({ device: { path }, useEmptyPassphrase: true })
      .finally(() => pending.delete(path));
    if (!response.success) {
      dispatch(addToast({ type: 'acquire-error', device, error: response.payload.error }));
    }
  };
