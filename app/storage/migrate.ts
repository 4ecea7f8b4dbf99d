/*
 * Brings an IndexedDB database to the present layout while its version change is under way. STORES
 * describes that layout, and STEPS holds what each later version altered. A database below the
 * oldest kept version, a new one included, is emptied and built from STORES alone. Any other
 * passes through the steps above its own version, one after another, all in the one upgrade
 * transaction. The steps create their stores from STORES too, and rewrite records in place through
 * a cursor.
 */
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { getAccountKey } from '../utils/account/accountIdentity.ts';
import { Decimal } from '../utils/amount/Decimal.ts';
import { formatTxDetails } from '../utils/transaction/formatTxDetails.ts';
import type { StoreName, ValueOf } from './DatabaseSchema.ts';
import { getLabelKey } from './getLabelKey.ts';
import { IndexedDbStorage } from './IndexedDbStorage.ts';
import type { Connection, Upgrade, UpgradeTransaction } from './openIn.ts';

type KeyPath = string | string[];

/**
 * Serves as the graph store's primary key and as its `accountKey` index, so the two stay the same.
 */
const GRAPH_KEY = ['account.descriptor', 'account.symbol', 'account.deviceState'];

/**
 * A changed entry reaches new databases and those still below the step that creates the store.
 * Databases past that step keep their old layout until a further step alters it. The key of `txs`
 * includes the type, so one transaction can have both a sent and a received row for the same
 * account.
 */
const STORES: Record<StoreName, { keyPath?: KeyPath; indexes?: Record<string, KeyPath> }> = {
  txs: {
    keyPath: ['tx.deviceState', 'tx.descriptor', 'tx.txid', 'tx.type'],
    indexes: {
      txid: 'tx.txid',
      order: 'order',
      blockTime: 'tx.blockTime',
      deviceState: 'tx.deviceState',
      accountKey: ['tx.descriptor', 'tx.symbol', 'tx.deviceState'],
    },
  },
  orvelSettings: {},
  walletSettings: {},
  devices: {},
  accounts: { keyPath: ['descriptor', 'symbol', 'deviceState'], indexes: { deviceState: 'deviceState' } },
  discovery: { keyPath: 'deviceState' },
  sendFormDrafts: {},
  fiatRates: {},
  analytics: {},
  graph: { keyPath: GRAPH_KEY, indexes: { accountKey: GRAPH_KEY, deviceState: 'account.deviceState' } },
  coinmarketTrades: { keyPath: 'key' },
  metadata: {},
  messageSystem: {},
  formDrafts: {},
};

const createStore = (db: Connection, name: StoreName) => {
  const { keyPath, indexes = {} } = STORES[name];
  // An undefined `keyPath` counts as absent, so the records of such a store carry no key and each
  // write has to pass one.
  const store = db.createObjectStore(name, { keyPath });
  for (const [index, path] of Object.entries(indexes)) store.createIndex(index as never, path);
};

/**
 * Deleting a store that doesn't exist throws and would abort the whole upgrade, hence the check.
 */
const deleteStore = (db: Connection, name: string) => {
  if (db.objectStoreNames.contains(name as StoreName)) db.deleteObjectStore(name as StoreName);
};

/** Replaces each record by what `change` makes of it, if anything. */
const updateAll = async <Store extends StoreName>(
  transaction: UpgradeTransaction,
  store: Store,
  change: (record: ValueOf<Store>) => ValueOf<Store> | undefined,
) => {
  // Await nothing here but requests of this transaction: it commits by itself once it has none
  // pending, and later writes would then fail.
  for await (const cursor of transaction.objectStore(store)) {
    const changed = change(cursor.value);
    // The update goes to the record under the cursor, so `change` must leave the fields of the key
    // path as they are; a different key throws.
    if (changed) await cursor.update(changed);
  }
};

const ACCOUNT_BASED = ['eth', 'etc', 'xrp', 'trop', 'txrp'];

/** The amount of a payment used to include its fee, except on account-based networks. */
const addTotalSpent = (tx: WalletTransaction): WalletTransaction => {
  const { amount, fee, ethereumSpecific } = tx;
  // For anything but a sent payment the total is the amount as it stands, and the fee plays no
  // part.
  if (tx.type !== 'sent') return { ...tx, totalSpent: amount };
  // A stored amount of 110 with a fee of 10 becomes a total of 110 and an amount of 100.
  if (!ACCOUNT_BASED.includes(tx.symbol))
    return { ...tx, totalSpent: amount, amount: new Decimal(amount).minus(fee).toFixed() };
  // With tokens or a status of 0 the amount is taken as the total unchanged. Otherwise an amount
  // of 100 and a fee of 10 give a total of 110.
  const isFeeOnly = ethereumSpecific && (tx.tokens?.length || ethereumSpecific.status === 0);
  return { ...tx, totalSpent: isFeeOnly ? amount : new Decimal(amount).plus(fee).toFixed() };
};

/** By the version that each step leads to. */
const STEPS: Record<number, (db: Connection, transaction: UpgradeTransaction) => unknown> = {
  14: (db) => createStore(db, 'graph'),
  15: async (db, transaction) => {
    createStore(db, 'metadata');
    // The account key is built from the same three fields as the store's key path, which the
    // spread leaves untouched.
    await updateAll(transaction, 'accounts', (account) => ({
      ...account,
      metadata: { key: getLabelKey(account), fileName: '', aesKey: '', outputLabels: {}, addressLabels: {} },
      key: getAccountKey(account.descriptor, account.symbol, account.deviceState),
    }));
    await updateAll(transaction, 'devices', (device) => ({
      ...device,
      metadata: { status: 'disabled' as const },
    }));
  },
  16: (db) => {
    deleteStore(db, 'sendForm');
    createStore(db, 'sendFormDrafts');
  },
  17: (db) => createStore(db, 'coinmarketTrades'),
  18: (_, transaction) =>
    updateAll(transaction, 'devices', (device) => ({ ...device, walletNumber: device.instance })),
  19: (db) => {
    // Stored rates are dropped rather than converted.
    deleteStore(db, 'fiatRates');
    createStore(db, 'fiatRates');
  },
  20: (_, transaction) =>
    updateAll(transaction, 'txs', ({ tx, order }) =>
      tx.details ? { order, tx: { ...tx, details: formatTxDetails(tx, tx.symbol) } } : undefined,
    ),
  // A row that already has a total is skipped, since taking the fee off its amount again would
  // make it too small.
  21: (_, transaction) =>
    updateAll(transaction, 'txs', ({ tx, order }) =>
      tx.totalSpent ? undefined : { order, tx: addTotalSpent(tx) },
    ),
  22: async (_, transaction) => {
    // The account type is no part of the store's key, so the record can change in place.
    await updateAll(transaction, 'accounts', (account) =>
      account.symbol === 'ltc' && account.accountType === 'normal'
        ? { ...account, accountType: 'segwit' as const }
        : undefined,
    );
    await updateAll(transaction, 'discovery', (record) =>
      record.networks.includes('ltc') ? { ...record, index: 0, loaded: 0 } : undefined,
    );
  },
  23: (db) => createStore(db, 'messageSystem'),
  24: (db) => createStore(db, 'formDrafts'),
};

/** Nothing is carried over from older ones. */
const OLDEST_KEPT_VERSION = 13;

/**
 * The result tells `migrate` whether the names are free, as creating a store that still exists
 * throws.
 */
const startAnew = (db: Connection) => {
  try {
    IndexedDbStorage.removeStores(db);
    return true;
  } catch (error) {
    console.error('Storage: Error during removing all stores', error);
    return false;
  }
};

/** Builds the stores of a new database, or brings those of an older one up to date. */
export const migrate: Upgrade = async (db, oldVersion, newVersion, transaction) => {
  if (oldVersion < OLDEST_KEPT_VERSION && startAnew(db)) {
    for (const name of Object.keys(STORES)) createStore(db, name as StoreName);
    return;
  }
  console.log(`Migrating database from version ${oldVersion} to ${newVersion}`);
  // Integer-like keys are listed in ascending order however they are written, so from version 20
  // the steps 21 to 24 run in turn.
  for (const [version, step] of Object.entries(STEPS))
    if (oldVersion < Number(version)) await step(db, transaction);
};
