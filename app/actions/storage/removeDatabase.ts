import { isDeviceRemembered } from '../../utils/device/deviceTraits.ts';
import { forgetDevice } from '../device/deviceActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

const NOT_DELETED = 'The storage could not be cleared. Try again.';

/**
 * Deletes the database and touches nothing else, so it works in a broken application too. What the browser deletes
 * stays readable in its files; those go at the restart that has to follow.
 *
 * @returns false when the deletion failed
 */
export const deleteDatabase =
  (): Thunk<Promise<boolean>> =>
  async (_dispatch, _getState, { db, desktop }) => {
    desktop?.clearProfile();
    try {
      await db?.removeDatabase();
      return !!db;
    } catch (error) {
      console.error('Storage: Deleting failed:', error);
      return !!desktop;
    }
  };

/**
 * Forgets every remembered wallet and all settings. Nothing is stored any more until the restart.
 *
 * @returns false when the deletion failed, which the user is told
 */
export const removeDatabase =
  (): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { db }) => {
    if (!(await db?.isAccessible())) return true;
    for (const device of getState().devices.filter(isDeviceRemembered)) dispatch(forgetDevice(device));
    const isDeleted = await dispatch(deleteDatabase());
    dispatch(addToast(isDeleted ? { type: 'clear-storage' } : { type: 'error', error: NOT_DELETED }));
    return isDeleted;
  };
