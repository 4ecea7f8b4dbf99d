import { setDbError } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';

/** Never fails: the application also runs without its database, if the user wants that. */
export const openDatabase =
  (): Thunk<Promise<void>> =>
  async (dispatch, _getState, { db }) => {
    if (!db || !(await db.isAccessible())) return;
    db.onBlocked = () => void dispatch(setDbError('blocked'));
    db.onBlocking = () => void dispatch(setDbError('blocking'));
    await db.getDB().catch((error) => {
      console.error('Storage: Opening failed:', error);
      // The next opening may well succeed: the browser puts an empty database in the place of a damaged one.
      if (error.name !== 'VersionError') dispatch(setDbError('unreadable'));
    });
  };
