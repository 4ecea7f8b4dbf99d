import type { ActionType } from '../actions/AppAction.ts';
import type { ProcessMode } from '../state/AppDevice.ts';
import type { AppMiddleware } from './Middleware.ts';

const PROCESS_MODE_BLOCKED_ACTIONS: Record<ProcessMode, ActionType[]> = {
  'confirm-addr': ['ui-close_window'],
  'sign-tx': ['ui-close_window'],
};

/** Keeps a dialog open while the device works through several steps, each of which would close it. */
export const processModeMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) => {
    const mode = getState().orvel.device?.processMode;
    return mode && PROCESS_MODE_BLOCKED_ACTIONS[mode].includes(action.type) ? action : next(action);
  };
