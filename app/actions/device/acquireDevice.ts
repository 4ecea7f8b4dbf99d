import type { AppDevice } from '../../state/AppDevice.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** Takes a device, the selected one unless another is given, from whoever uses it. */
export const acquireDevice =
  (requested?: AppDevice): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const device = requested ?? getState().orvel.device;
    if (!device) return;
    const response = await connect.getFeatures({ device: { path: device.path }, useEmptyPassphrase: true });
    if (!response.success) {
      dispatch(addToast({ type: 'acquire-error', device, error: response.payload.error }));
    }
  };
