import type { ActionOf, ActionType, AppAction } from '../actions/AppAction.ts';
import { addToast } from '../actions/notifications/addNotification.ts';
import { closeNotification } from '../actions/notifications/notificationActions.ts';
import type { AppDevice } from '../state/AppDevice.ts';
import type { AppState } from '../state/AppState.ts';
import type { AccountIdentity } from '../state/wallet/Account.ts';
import type { TransactionMap } from '../state/wallet/WalletTransaction.ts';
import type { Change, StoreName } from '../storage/DatabaseSchema.ts';
import { cancelRemoval, getRemovalNote } from '../storage/finishRemovals.ts';
import { holdOpen } from '../storage/holdOpen.ts';
import { holdsSecret, sealChanges, sealSecrets } from '../storage/secrets.ts';
import {
  diffSettings,
  removeFiatRate,
  removeStrayRates,
  saveCoinmarketTrade,
  saveFiatRates,
  saveSettings,
} from '../storage/settingsChanges.ts';
import { diffTransactions } from '../storage/transactionRows.ts';
import {
  forgetDeviceInstance,
  rememberDevice,
  removeAccount,
  removeAccountTransactions,
  removeFormDraft,
  removeSendFormDraft,
  saveAccounts,
  saveDevice,
  saveDiscovery,
  saveFormDraft,
  saveGraph,
  saveSendFormDraft,
} from '../storage/walletChanges.ts';
import { dropWithheldSecrets } from '../storage/withheldSecrets.ts';
import { isSameAccount } from '../utils/account/accountIdentity.ts';
import type { AppMiddleware } from './Middleware.ts';

// What is written comes from the state, not from the action: a late action may name what is gone by now.

const findRemembered = ({ devices }: AppState, deviceState?: string) =>
  devices.find(({ remember, state }) => remember && state && state === deviceState);

/** The key of a draft ends with that of its account, and so with the device state. */
const isDraftRemembered = ({ devices }: AppState, key: string) =>
  devices.some(({ remember, state }) => remember && state && key.endsWith(`-${state}`));

/** Any other mode than the usual one tells nothing of the wallet. What was told before the bootloader is still true. */
const isStorable = ({ mode, beforeBootloader }: AppDevice) => (beforeBootloader?.mode ?? mode) === 'normal';

const storeDevice = (state: AppState, deviceState?: string) => {
  const device = findRemembered(state, deviceState);
  return device && isStorable(device) ? saveDevice(device) : [];
};

const storeAccount = (state: AppState, { payload }: { payload: AccountIdentity }) =>
  findRemembered(state, payload.deviceState)
    ? saveAccounts(state.wallet.accounts.filter((account) => isSameAccount(account, payload)))
    : [];

const storeDiscovery = (state: AppState, { payload }: { payload: { deviceState: string } }) =>
  findRemembered(state, payload.deviceState)
    ? saveDiscovery(state.wallet.discovery.filter(({ deviceState }) => deviceState === payload.deviceState))
    : [];

const storeGraph = (state: AppState, { payload }: { payload: { account: AccountIdentity } }) =>
  findRemembered(state, payload.account.deviceState)
    ? saveGraph(state.wallet.graph.data.filter(({ account }) => isSameAccount(account, payload.account)))
    : [];

const WRITES: { [Type in ActionType]?: (state: AppState, action: ActionOf<Type>) => Change[] } = {
  '@orvel/remember-device': (state, { payload }) => {
    const device = findRemembered(state, payload.state);
    return device
      ? [...rememberDevice(device, state.wallet), ...saveFiatRates(state)]
      : [...forgetDeviceInstance(payload), ...removeStrayRates(state)];
  },
  '@orvel/forget-device': (state, { payload }) => [
    ...forgetDeviceInstance(payload),
    ...removeStrayRates(state),
  ],
  '@orvel/update-selected-device': (state, { payload }) => storeDevice(state, payload.state),
  '@metadata/set-device-metadata': (state, { payload }) => storeDevice(state, payload.deviceState),
  '@metadata/wallet-loaded': (state, { payload }) => storeDevice(state, payload.deviceState),

  '@account/create': storeAccount,
  '@account/update': storeAccount,
  '@account/change-visibility': storeAccount,
  '@metadata/account-add': storeAccount,
  '@metadata/account-loaded': storeAccount,
  '@account/remove': (_, { payload }) => payload.flatMap(removeAccount),

  '@discovery/update': storeDiscovery,
  '@discovery/interrupt': storeDiscovery,
  '@discovery/stop': storeDiscovery,
  '@discovery/complete': storeDiscovery,

  '@graph/account-graph-start': storeGraph,
  '@graph/account-graph-success': storeGraph,
  '@graph/account-graph-fail': storeGraph,

  '@send/store-draft': (state, { key }) =>
    isDraftRemembered(state, key) ? saveSendFormDraft(key, state.wallet) : [],
  '@send/remove-draft': (_, { key }) => removeSendFormDraft(key),
  '@formDraft/store-draft': (state, { key }) =>
    isDraftRemembered(state, key) ? saveFormDraft(key, state.wallet) : [],
  '@formDraft/remove-draft': (_, { key }) => removeFormDraft(key),

  '@wallet-settings/change-networks': saveFiatRates,
  '@rate/update': (state) => [...saveFiatRates(state), ...removeStrayRates(state)],
  '@rate/remove': (_, { payload }) => removeFiatRate(payload),
  '@coinmarket-common/save_trade': (_, trade) => saveCoinmarketTrade(trade),
};

/** All that the state knows of what belongs in the database. */
const storeAll = (state: AppState): Change[] => [
  ...state.devices
    .filter(({ remember, features }) => remember && features)
    .flatMap((device) => {
      const changes = [...forgetDeviceInstance(device), ...rememberDevice(device, state.wallet)];
      return isStorable(device) ? changes : changes.filter(({ store }) => store !== 'devices');
    }),
  ...state.wallet.coinmarket.trades.flatMap(saveCoinmarketTrade),
  ...saveFiatRates(state),
  ...saveSettings(state),
];

const getChanges = (state: AppState, action: AppAction): Change[] =>
  (WRITES[action.type] as ((state: AppState, action: AppAction) => Change[]) | undefined)?.(state, action) ??
  [];

/** Of a wallet that was never remembered not even the removal may be noted on disk. */
const findForgotten = (state: AppState, action: AppAction) =>
  action.type === '@orvel/forget-device' || (action.type === '@orvel/remember-device' && !action.remember)
    ? findRemembered(state, action.payload.state)?.state
    : undefined;

/**
 * Keeps in the database what has to be there after a restart. No action waits for a write.
 * Behind each action it asks for the changed settings, then for the rows of the changed lists of transactions, then
 * for what `WRITES` says; the database keeps that order. What a failed write has left out is remembered by its store,
 * and written from the state as soon as another write succeeds.
 */
export const storageMiddleware: AppMiddleware = ({ dispatch, getState }, { db, desktop }) => {
  if (!db) return (next) => next;

  /** The settings as they were written last. */
  let settings = saveSettings(getState());
  /** The lists that the stored rows were made of. */
  let stored: TransactionMap = {};
  /** The order of the first row, by the account's key. */
  let firstOrders: Record<string, number> = {};
  /** Keys of accounts that have missed a write, and whose rows therefore have to be written anew. */
  const outdated = new Set<string>();

  /** What has missed a write, and isn't stored as the screens say. */
  const missed = new Set<StoreName>();

  const findWarning = () =>
    getState().notifications.find(({ type, closed }) => type === 'not-stored' && !closed);

  const closeWarning = () => {
    const warning = findWarning();
    if (warning) dispatch(closeNotification(warning.id));
  };

  let sealing = 0;
  let hasSealed = false;

  /** Writes the secrets that the keyring hasn't sealed before, once it has sealed all that it was asked for. */
  const sealLater = async (changes: Change[]) => {
    sealing++;
    hasSealed = (await sealSecrets(changes, desktop)) || hasSealed;
    if (--sealing || !hasSealed) return;
    hasSealed = false;
    await write(storeAll(getState()).filter(holdsSecret));
  };

  const write = (
    changes: Change[],
    failure = 'Storage: Writing failed:',
    accountKeys: string[] = [],
  ): Promise<void> | undefined => {
    if (!changes.length) return undefined;
    holdOpen(sealLater(changes));
    return db.write(sealChanges(changes, desktop)).then(
      () => (missed.size ? storeMissed() : closeWarning()),
      (error) => {
        console.error(failure, error);
        for (const key of accountKeys) outdated.add(key);
        for (const { store } of changes) missed.add(store);
        if (!findWarning()) dispatch(addToast({ type: 'not-stored', autoClose: false }));
      },
    );
  };

  /** There is room again. */
  const storeMissed = () => {
    const changes = storeAll(getState()).filter(({ store }) => missed.has(store));
    const accountKeys = missed.has('txs') ? Object.keys(stored) : [];
    for (const key of accountKeys) {
      delete firstOrders[key];
      outdated.delete(key);
    }
    missed.clear();
    // A wallet that was forgotten meanwhile has left nothing to write.
    if (changes.length) void write(changes, undefined, accountKeys);
    else closeWarning();
  };

  const storeSettings = (state: AppState) => {
    const before = settings;
    settings = saveSettings(state);
    void write(diffSettings(before, settings));
  };

  const storeTransactions = (state: AppState) => {
    const before = stored;
    stored = state.wallet.transactions.transactions;
    if (before === stored) return;
    for (const key of Object.keys({ ...before, ...stored })) {
      if (before[key] === stored[key]) continue;
      const account = stored[key]?.find(Boolean) ?? before[key]?.find(Boolean);
      if (!account || !findRemembered(state, account.deviceState)) continue;
      const isOutdated = outdated.delete(key);
      const [old = [], order] = isOutdated ? [] : [before[key], firstOrders[key]];
      const { changes, first } = diffTransactions(old, stored[key] ?? [], order);
      firstOrders[key] = first;
      void write(isOutdated ? [...removeAccountTransactions(account), ...changes] : changes, undefined, [
        key,
      ]);
    }
  };

  return (next) => (action) => {
    if (action.type === '@storage/loaded') {
      stored = action.payload.wallet.transactions.transactions;
      firstOrders = { ...action.firstOrders };
    }
    const forgotten = findForgotten(getState(), action);
    if (desktop) dropWithheldSecrets(desktop, action, forgotten);
    const result = next(action);
    const state = getState();
    // Defaults must not take the place of records that weren't read.
    if (!state.orvel.storageLoaded) return result;

    if (action.type === '@storage/loaded') settings = saveSettings(state);
    storeSettings(state);
    storeTransactions(state);
    const changes = getChanges(state, action);
    if (forgotten && changes.every((change) => !('value' in change)))
      db.removeDurably(changes, getRemovalNote(db, forgotten)).catch((error) => {
        console.error('Storage: Removing failed:', error);
        dispatch(addToast({ type: 'wallet-not-removed', autoClose: false }));
      });
    else if (action.type === '@orvel/remember-device') {
      const { state: deviceState } = action.payload;
      if (deviceState && findRemembered(state, deviceState)) cancelRemoval(db, deviceState);
      // All of its rows are written anew.
      for (const key of Object.keys(stored))
        if (key.endsWith(`-${action.payload.state}`)) delete firstOrders[key];
      void write(changes, 'Remember device:', Object.keys(stored));
    } else void write(changes);
    return result;
  };
};
