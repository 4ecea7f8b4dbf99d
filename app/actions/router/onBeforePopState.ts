import type { Thunk } from '../../store/types.ts';
import { LOCK_ROUTER, LOCK_UI } from '../../tables/LOCKS.ts';

/** Whether the user may go to another page now. */
export const onBeforePopState = (): Thunk<boolean> => (_dispatch, getState) => {
  const { orvel, modal } = getState();
  const isLocked = orvel.locks.includes(LOCK_ROUTER) || orvel.locks.includes(LOCK_UI);
  return !isLocked && modal.context === '@modal/context-none';
};
