import type { MessageCategory } from '../../state/MessageSystemState.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';

const HOUR = 3_600_000;
/** How often the application runs `checkMessageSystemConfig`. */
export const MESSAGE_CHECK_INTERVAL = HOUR;
const CONFIG_LIFETIME = 6 * HOUR;

/** No server offers a configuration, so the stored one only counts as fresh again. */
export const checkMessageSystemConfig = (): Thunk => (dispatch, getState) => {
  if (Date.now() >= getState().messageSystem.timestamp + CONFIG_LIFETIME)
    dispatch({ type: '@message-system/fetch-config-success' });
};

export const dismissNotification = (
  id: string,
  category: MessageCategory,
): ActionOf<'@message-system/dismiss-message'> => ({ type: '@message-system/dismiss-message', id, category });
