import type { ActionOf, ActionType, AppAction } from '../actions/AppAction.ts';
import { logAction, logCustomAction } from '../actions/log/logActions.ts';
import type { AppDevice } from '../state/AppDevice.ts';
import type { Account } from '../state/wallet/Account.ts';
import { COMMIT_HASH } from '../tables/RENDERER_CONSTANTS.ts';
import { getUserAgent } from '../utils/env/environment.ts';
import { REDACTED } from '../utils/log/redact.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Who has a signed payment can send it, also one that was given up. */
const withoutAccountSecrets = <Record extends Account>(account: Record): Record => ({
  ...account,
  recent: undefined,
  lost: undefined,
  metadata: { ...account.metadata, aesKey: REDACTED },
});

/**
 * Other statuses than 'enabled' return the same object. The spread keeps the rest of the metadata,
 * such as fileName, beside the two replaced keys.
 */
const withoutDeviceSecrets = (device: AppDevice): AppDevice =>
  device.metadata?.status === 'enabled'
    ? { ...device, metadata: { ...device.metadata, key: REDACTED, aesKey: REDACTED } }
    : device;

type Entry = ActionOf<'@log/add'>;

/** What is kept of an action beside its type. */
const ENTRIES: { [Type in ActionType]?: (action: ActionOf<Type>) => Entry } = {
  '@orvel/init': (action) =>
    logCustomAction(action, {
      userAgent: getUserAgent(),
      commitHash: COMMIT_HASH,
      orvelType: 'desktop',
    }),
  '@orvel/set-language': (action) => logCustomAction(action, { locale: action.locale }),
  'transport-start': (action) => {
    const { type, version } = action.payload;
    return logCustomAction(action, { type, version });
  },
  'transport-error': (action) => logCustomAction(action, { error: action.payload.error }),
  '@orvel/auth-device': (action) => logCustomAction(action, withoutDeviceSecrets(action.payload)),
  'device-connect': (action) => logAction(action),
  // Its last wallet is forgotten by now, unless the user keeps it.
  'device-disconnect': (action) => logAction({ ...action, payload: { ...action.payload, state: undefined } }),
  '@orvel/app-changed': (action) => logAction(action),
  '@discovery/complete': (action) => logAction(action),
  '@account/create': (action) => logAction({ ...action, payload: withoutAccountSecrets(action.payload) }),
  '@account/update': (action) => logAction({ ...action, payload: withoutAccountSecrets(action.payload) }),
  '@account/update-selected-account': (action) => {
    const { payload } = action;
    if (!payload.account) return logAction(action);
    // The fields are picked by name, so a field added to accounts later stays out of the log until
    // it is listed here. The two undefined values below must follow the spread of payload, or its
    // network and discovery would win.
    const { descriptor, symbol, deviceState, index, path } = payload.account;
    const account = { descriptor, symbol, deviceState, index, path };
    return logCustomAction(action, { ...payload, account, network: undefined, discovery: undefined });
  },
  '@transaction/add': (action) => {
    const { descriptor, symbol, deviceState } = action.account;
    return logCustomAction(action, { descriptor, symbol, deviceState });
  },
  '@orvel/update-selected-device': (action) => logCustomAction(action, { path: action.payload.path }),
};

const getEntry = (action: AppAction): Entry => {
  // A plain lookup would also find inherited members of the object, such as toString, for a type
  // of that name.
  const describe = Object.hasOwn(ENTRIES, action.type) ? ENTRIES[action.type] : undefined;
  return describe
    ? (describe as (action: AppAction) => Entry)(action)
    : logAction(action, { stripPayload: true });
};

/** Keeps what has happened, for people who help the user. */
export const logMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    const result = next(action);
    // The entry is itself an action and runs through this middleware again; the prefix test ends
    // the recursion there.
    if (!action.type.startsWith('@log')) dispatch(getEntry(action));
    return result;
  };
