import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** Has the core look for devices without the direct USB path. */
export const disableWebUsb =
  (): Thunk =>
  (_dispatch, _getState, { connect }) =>
    connect.disableWebUSB();

/** Lets the system ask for the rights to open devices to this user. Tells whether it worked. */
export const installUdevRules =
  (): Thunk<Promise<boolean>> =>
  async (dispatch, _getState, { desktop }) => {
    const result = await desktop?.installUdevRules().catch(() => undefined);
    if (result?.success) return true;
    dispatch(addToast({ type: 'error', error: result?.error || 'desktopApi not available' }));
    return false;
  };
