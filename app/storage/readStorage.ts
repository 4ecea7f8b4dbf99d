/*
 * Loads the whole database into one object at the start. All stores are requested at once, and
 * each field goes through its own chain: read, repair where older records need it, then unseal
 * where a secret may be inside. Without a keyring nothing can be unsealed, so a device with
 * labeling enabled comes out as disabled. Transactions end as a map together with the first
 * orders.
 */
import type { IndexedDbStorage } from './IndexedDbStorage.ts';
import {
  repairAccount,
  repairAnalytics,
  repairGraphs,
  repairRates,
  repairTrade,
  repairTransactions,
} from './repairRecords.ts';
import { type Keyring, unsealAccount, unsealDevice, unsealLabeling } from './secrets.ts';
import { buildTransactionMap, findFirstOrders } from './transactionRows.ts';

/**
 * Turns `[{ key: 'a', value: 1 }]` into `{ a: 1 }`.
 */
const toRecord = <Value>(items: { key: string; value: Value }[]): Record<string, Value> =>
  Object.fromEntries(items.map(({ key, value }) => [key, value]));

type Awaiting<Fields> = { [Name in keyof Fields]: Awaited<Fields[Name]> };

/**
 * The promises are already running when they arrive here, so this only gathers them. If one
 * rejects, the whole result does, and no partial state is returned.
 */
const awaitFields = async <Fields extends object>(fields: Fields) =>
  Object.fromEntries(
    await Promise.all(Object.entries(fields).map(async ([name, value]) => [name, await value])),
  ) as Awaiting<Fields>;

export const loadOrvelSettings = (db: IndexedDbStorage) => db.getItemByPK('orvelSettings', 'orvel');

/** Every store, with the secrets unsealed. */
export const readStorage = (db: IndexedDbStorage, keyring?: Keyring) =>
  awaitFields({
    orvel: loadOrvelSettings(db),
    devices: db
      .getItemsExtended('devices')
      .then((devices) => Promise.all(devices.map((device) => unsealDevice(device, keyring)))),
    accounts: db
      .getItemsExtended('accounts')
      .then((accounts) =>
        Promise.all(accounts.map((account) => unsealAccount(repairAccount(account), keyring))),
      ),
    metadata: db.getItemByPK('metadata', 'state').then((record) => record && unsealLabeling(record, keyring)),
    discovery: db.getItemsExtended('discovery'),
    walletSettings: db.getItemByPK('walletSettings', 'wallet'),
    fiatRates: db.getItemsExtended('fiatRates').then(repairRates),
    trades: db.getItemsExtended('coinmarketTrades').then((trades) => trades.map(repairTrade)),
    graph: db.getItemsExtended('graph').then(repairGraphs),
    analytics: db.getItemByPK('analytics', 'orvel').then((record) => record && repairAnalytics(record)),
    messageSystem: db.getItemByPK('messageSystem', 'orvel'),
    sendFormDrafts: db.getItemsWithKeys('sendFormDrafts').then(toRecord),
    formDrafts: db.getItemsWithKeys('formDrafts').then(toRecord),
    transactions: db.getItemsExtended('txs').then(async (rows) => {
      // Many rows take long enough that each step needs a task of its own: together they would hold the page.
      const sound = repairTransactions(rows);
      await scheduler.yield();
      // Looks at all stored rows, including the damaged ones that `sound` lacks, whereas the map
      // is built from the sound ones alone.
      const firstOrders = findFirstOrders(rows);
      const map = buildTransactionMap(sound, firstOrders);
      await scheduler.yield();
      return { firstOrders, map };
    }),
  });

/**
 * Follows from the fields above, so a store added there appears here by itself.
 */
export type StoredState = Awaited<ReturnType<typeof readStorage>>;
