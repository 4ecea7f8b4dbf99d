/*
 * Sends a PIN request to the selected device and chooses how its outcome is told: a toast for
 * success, a dialog when the two PINs differ, and `showFailure` for other errors. The mismatch is
 * recognised by its code, not by its text.
 */
import { openModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { showFailure } from './walletCalls.ts';

/** Sets, changes or removes the PIN of the selected device. Gives whether that was done. */
export const changePin =
  (options: { remove?: boolean } = {}): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    if (!device) return false;
    const response = await connect.changePin({ device: { path: device.path }, ...options });
    if (response.success) dispatch(addToast({ type: 'pin-changed' }));
    else if (response.payload.code === 'Failure_PinMismatch')
      await dispatch(openModal({ type: 'pin-mismatch' }));
    else dispatch(showFailure(response.payload.error));
    // A mismatch gives false like other failures.
    return response.success;
  };
