/*
 * Keeps the course of a backup in the state: the status turns to 'in-progress', the outcome is
 * stored, and then the status turns to 'finished'. Without a selected device only a toast appears
 * and the backup state stays as it was.
 */
import type { MethodParams } from '@orvel/connect';
import type { BackupCheckboxKey } from '../../tables/BACKUP_CHECKBOXES.ts';
import type { ActionOf } from '../AppAction.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

export const toggleCheckboxByKey = (
  payload: BackupCheckboxKey,
): ActionOf<'@backup/toggle-checkbox-by-key'> => ({
  type: '@backup/toggle-checkbox-by-key',
  payload,
});

/** Has the selected device show its seed, which it does only once. */
export const backupDevice =
  (params: MethodParams<'backupDevice'> = {}): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    if (!device) return void dispatch(addToast({ type: 'error', error: 'Device not connected' }));

    dispatch({ type: '@backup/set-status', payload: 'in-progress' });
    const response = await connect.backupDevice({ ...params, device: { path: device.path } });
    dispatch(addToast({ type: response.success ? 'backup-success' : 'backup-failed' }));
    // This is the record read before the call, not one that has changed during it.
    if (response.success) dispatch({ type: '@backup/done', payload: device });
    else dispatch({ type: '@backup/set-error', payload: response.payload.error });
    // Both outcomes end here, so 'finished' alone doesn't mean success: a failure shows by the
    // error set before.
    dispatch({ type: '@backup/set-status', payload: 'finished' });
  };
