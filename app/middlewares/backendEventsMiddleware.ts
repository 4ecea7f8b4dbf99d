/*
 * Hands actions whose type starts with 'blockchain-' to the reducers and then starts the thunk
 * that belongs to the event. The coin's entry is captured first, because the thunks and timers
 * depend on how things stood before the event.
 */
import type { AppAction } from '../actions/AppAction.ts';
import {
  onBlockchainBlock,
  onBlockchainConnect,
  onBlockchainError,
  onBlockchainNotification,
} from '../actions/account/backendEvents.ts';
import type { AppMiddleware } from './Middleware.ts';

type BackendEvent = Extract<AppAction, { type: `blockchain-${string}` }>;

const isBackendEvent = (action: AppAction): action is BackendEvent => action.type.startsWith('blockchain-');

/** Keeps subscriptions, fees and accounts up with what the backends tell. */
export const backendEventsMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    if (!isBackendEvent(action)) return next(action);
    const { shortcut } = action.payload.coin;
    const symbol = shortcut.toLowerCase();
    // The reducers are about to drop the timer and the last height.
    const before = getState().wallet.blockchain[symbol];
    const result = next(action);
    // A coin with no entry under its lower-case shortcut gets no reaction beyond the reducers.
    if (!before) return result;

    switch (action.type) {
      case 'blockchain-connect':
        clearTimeout(before.reconnection?.id);
        void dispatch(onBlockchainConnect(shortcut));
        break;
      case 'blockchain-block':
        // The flag tells whether the block directly follows the last known one: after 100, block
        // 101 gives true, while 103 or a repeated 100 gives false.
        void dispatch(onBlockchainBlock(symbol, action.payload.blockHeight === before.blockHeight + 1));
        break;
      case 'blockchain-notification':
        void dispatch(onBlockchainNotification(symbol, action.payload.notification));
        break;
      case 'blockchain-error':
        clearTimeout(before.reconnection?.id);
        dispatch(onBlockchainError(symbol));
        break;
    }
    return result;
  };
