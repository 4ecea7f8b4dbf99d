/*
 * Keeps the stored selected account in step with the rest of the state. Given an action, it
 * computes the selection anew if the type is among the triggers and the wallet app is open, and
 * dispatches an update only when the result differs in what the pages show.
 */
import {
  ACCOUNT_ACTION_TYPES,
  BLOCKCHAIN_ACTION_TYPES,
  DISCOVERY_ACTION_TYPES,
} from '../../tables/ACTION_TYPES.ts';
import { computeSelectedAccount } from '../../utils/account/computeSelectedAccount.ts';
import { isChanged } from '../../utils/isChanged.ts';
import type { AppAction } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';

/**
 * The update dispatched below is left out of the triggers, so it can't set off another computation
 * of what it has just stored.
 */
const { DISPOSE: _, UPDATE_SELECTED_ACCOUNT, ...ACCOUNT_CHANGES } = ACCOUNT_ACTION_TYPES;

const TRIGGERS = new Set<unknown>([
  '@router/location-change',
  '@orvel/ready',
  '@orvel/select-device',
  '@orvel/update-selected-device',
  '@metadata/account-loaded',
  '@metadata/account-add',
  ...Object.values(ACCOUNT_CHANGES),
  ...Object.values(BLOCKCHAIN_ACTION_TYPES),
  ...Object.values(DISCOVERY_ACTION_TYPES),
]);

/** The pages are drawn anew only for these. */
const SHOWN_FIELDS = {
  account: [
    'key',
    'balance',
    'availableBalance',
    'misc',
    'tokens',
    'metadata',
    'addresses',
    'visible',
    'utxo',
  ],
  discovery: ['status', 'index'],
};

export const recomputeSelectedAccount =
  ({ type }: AppAction): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    if (!TRIGGERS.has(type) || state.router.app !== 'wallet') return;
    const payload = computeSelectedAccount(state);
    if (isChanged(state.wallet.selectedAccount, payload, SHOWN_FIELDS)) {
      dispatch({ type: UPDATE_SELECTED_ACCOUNT, payload });
    }
  };
