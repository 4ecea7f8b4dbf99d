import type { ActionOf, AppAction } from '../AppAction.ts';

/** An entry of the action's type with chosen data. */
export const logCustomAction = ({ type }: AppAction, payload?: unknown): ActionOf<'@log/add'> => ({
  type: '@log/add',
  payload: { time: Date.now(), custom: true, action: { type, payload } },
});

/** An entry of the whole action, or of its type alone. */
export const logAction = (
  action: AppAction,
  { stripPayload = false }: { stripPayload?: boolean } = {},
): ActionOf<'@log/add'> => ({
  type: '@log/add',
  payload: {
    time: Date.now(),
    custom: stripPayload,
    action: stripPayload ? { type: action.type } : action,
  },
});

export const toggleExcludeBalanceRelated = (): ActionOf<'@log/toggle-exclude-balance-related'> => ({
  type: '@log/toggle-exclude-balance-related',
});
