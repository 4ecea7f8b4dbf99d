import type { DesktopApi } from '../../services/DesktopApi.ts';
import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import type { TransactionMap } from '../../state/wallet/WalletTransaction.ts';
import { finishRemovals } from '../../storage/finishRemovals.ts';
import type { IndexedDbStorage } from '../../storage/IndexedDbStorage.ts';
import { readStorage, type StoredState } from '../../storage/readStorage.ts';
import { removeStrayRates } from '../../storage/settingsChanges.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { isOutstanding } from '../../utils/send/isOutstanding.ts';
import { toWalletTransaction } from '../../utils/transaction/toWalletTransaction.ts';
import { findTxById, isTxPending } from '../../utils/transaction/txStatus.ts';
import { setDbError } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';

const { RUNNING, STOPPING, STOPPED, COMPLETED } = DiscoveryStatus;

/** A discovery that the last run left unfinished, or before the passphrase was confirmed, has to be able to go on. */
const stopDiscovery = (record: DiscoveryRecord): DiscoveryRecord =>
  record.status === RUNNING ||
  record.status === STOPPING ||
  (record.status === COMPLETED && record.authConfirm)
    ? { ...record, status: STOPPED }
    : record;

/** Nobody knows whether payments that were on their way have left. */
const endSending = (account: Account): Account =>
  account.recent
    ? { ...account, recent: account.recent.map(({ isLeaving: _, ...payment }) => payment) }
    : account;

/**
 * Pending transactions aren't stored, but the stored balance lacks what was sent. Only what isn't listed is taken off
 * again.
 */
const listSent = (accounts: readonly Account[], stored: TransactionMap): TransactionMap => {
  const lists = { ...stored };
  for (const account of accounts) {
    const { key, recent = [] } = account;
    const rows = lists[key] ?? [];
    const sent = recent.filter(
      (payment) =>
        !payment.isLeaving &&
        isOutstanding(payment) &&
        isTxPending(payment.tx) &&
        !findTxById(payment.tx.txid, rows),
    );
    if (sent.length)
      lists[key] = sent
        .toReversed()
        .map(({ tx }) => toWalletTransaction(tx, account))
        .concat(rows);
  }
  return lists;
};

/** Settings that an older release didn't know keep their defaults. */
const overlay = (state: AppState, stored: StoredState): AppState => {
  const { orvel, wallet } = state;
  return {
    ...state,
    orvel: {
      ...orvel,
      storageLoaded: true,
      flags: { ...orvel.flags, ...stored.orvel?.flags },
      settings: {
        ...orvel.settings,
        ...stored.orvel?.settings,
        debug: { ...orvel.settings.debug, ...stored.orvel?.settings?.debug, bridgeDevMode: false },
      },
    },
    devices: stored.devices,
    wallet: {
      ...wallet,
      settings: { ...wallet.settings, ...stored.walletSettings },
      accounts: stored.accounts.map(endSending),
      discovery: stored.discovery.map(stopDiscovery),
      transactions: {
        ...wallet.transactions,
        transactions: listSent(stored.accounts, stored.transactions.map),
      },
      fiat: { ...wallet.fiat, coins: stored.fiatRates },
      graph: { ...wallet.graph, data: stored.graph },
      coinmarket: { ...wallet.coinmarket, trades: stored.trades },
      send: { ...wallet.send, drafts: stored.sendFormDrafts },
      formDrafts: { ...wallet.formDrafts, ...stored.formDrafts },
    },
    analytics: { ...state.analytics, ...stored.analytics },
    metadata: { ...state.metadata, ...stored.metadata },
    messageSystem: { ...state.messageSystem, ...stored.messageSystem },
  };
};

/** Goes on behind the start: with a long history it takes its time. */
const eraseRemains = async (db: IndexedDbStorage, state: AppState, desktop?: DesktopApi) => {
  try {
    if (!db.isInBucket || (await db.getItemByPK('analytics', 'remains'))) {
      // 22.1.0 stored the rates of every wallet's tokens, remembered or not.
      await db.write(removeStrayRates(state));
      await db.renewFiles();
    }
    if (db.isInBucket) desktop?.clearOldDatabase();
  } catch (error) {
    console.error('Storage: Renewing the files failed:', error);
  }
};

/**
 * Ends with "@storage/loaded", unless the database can't be read. Then the user has to decide: without the own
 * servers, public keys would go to the usual ones.
 */
export const loadStorage =
  (isLossAccepted = false): Thunk<Promise<void>> =>
  async (dispatch, getState, { db, desktop }) => {
    if (getState().orvel.dbError === 'unreadable') return;
    let stored: StoredState | undefined;
    if (db && (await db.isAccessible())) {
      try {
        await finishRemovals(db).catch((error) => console.error('Storage: Removing failed:', error));
        stored = await readStorage(db, desktop);
        db.renewal = eraseRemains(db, overlay(getState(), stored), desktop);
      } catch (error) {
        console.error('Storage: Reading failed:', error);
        if (!isLossAccepted) {
          dispatch(setDbError('unreadable'));
          return;
        }
      }
    }
    await dispatch({
      type: '@storage/loaded',
      payload: stored ? overlay(getState(), stored) : getState(),
      firstOrders: stored?.transactions.firstOrders,
    });
  };

/** Goes on with what the database still gives, if anything. */
export const startWithoutStorage =
  (): Thunk<Promise<void>> =>
  async (dispatch, _getState, { db }) => {
    db?.acceptLoss();
    dispatch(setDbError());
    await dispatch(loadStorage(true));
  };
