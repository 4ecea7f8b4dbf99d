/*
 * Works out again which messages apply after one of the trigger actions. The action goes through
 * the chain first, so the conditions are checked against the state it has led to. The ids of the
 * valid messages are then saved in one action, as three lists by category.
 */
import type { ActionType } from '../actions/AppAction.ts';
import type { MessageCategory } from '../state/MessageSystemState.ts';
import { getValidMessages } from '../utils/messageSystem/getValidMessages.ts';
import type { AppMiddleware } from './Middleware.ts';

const MESSAGE_SYSTEM_TRIGGERS: ActionType[] = [
  '@storage/loaded',
  '@orvel/select-device',
  '@orvel/tor-status',
  '@message-system/fetch-config-success-update',
  '@wallet-settings/change-networks',
  'transport-start',
  'device-changed',
];

/** Finds the makers' messages that apply, whenever something changes that they may depend on. */
export const messageSystemMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const result = next(action);
    if (!MESSAGE_SYSTEM_TRIGGERS.includes(action.type)) return result;

    const { messageSystem, orvel, wallet } = getState();
    const messages = getValidMessages(messageSystem.config, {
      device: orvel.device,
      transport: orvel.transport,
      settings: { tor: orvel.tor, enabledNetworks: wallet.settings.enabledNetworks },
    });
    // A category is one name or a list of names, and flat makes a list of either: 'banner' becomes
    // ['banner'], while ['banner', 'modal'] stays as it is and puts its id in both lists.
    const idsOf = (wanted: MessageCategory) =>
      messages.filter(({ category }) => [category].flat().includes(wanted)).map(({ id }) => id);
    dispatch({
      type: '@message-system/save-valid-messages',
      payload: { banner: idsOf('banner'), modal: idsOf('modal'), context: idsOf('context') },
    });
    return result;
  };
