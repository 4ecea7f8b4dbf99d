/*
 * Builds databases as older versions had them, starts the application on them and checks what the
 * migration makes of their stores and records. createOld writes such a database and closes it, and
 * startFrom opens it again through the application, which triggers the upgrade. The last two tests
 * cover the openings that fail: a migration that throws, and a database with too high a version.
 */
import { openDB } from 'idb';
import { afterEach, expect, test, vi } from 'vitest';
import { createStoredApp } from '../testing/createStoredApp.ts';
import { createAccount, createDevice, createTransaction } from '../testing/records.ts';
import { removeAfterTest } from '../testing/removeAfterTest.ts';
import { createDatabase } from './createDatabase.ts';
import type { IndexedDbStorage } from './IndexedDbStorage.ts';

const STATE = 'wallet@A:1';
const TX_KEY = ['tx.deviceState', 'tx.descriptor', 'tx.txid', 'tx.type'];
const GRAPH_KEY = ['account.descriptor', 'account.symbol', 'account.deviceState'];

/** The stores of earlier releases: the versions that had each, its key path and its indexes. */
const OLD_STORES: [
  string,
  from: number,
  to: number,
  (string | string[])?,
  Record<string, string | string[]>?,
][] = [
  [
    'txs',
    1,
    99,
    TX_KEY,
    {
      txid: 'tx.txid',
      order: 'order',
      blockTime: 'tx.blockTime',
      deviceState: 'tx.deviceState',
      accountKey: ['tx.descriptor', 'tx.symbol', 'tx.deviceState'],
    },
  ],
  ['accounts', 1, 99, ['descriptor', 'symbol', 'deviceState'], { deviceState: 'deviceState' }],
  ['discovery', 1, 99, 'deviceState'],
  ['orvelSettings', 1, 99],
  ['walletSettings', 1, 99],
  ['devices', 1, 99],
  ['fiatRates', 1, 99],
  ['analytics', 1, 99],
  ['sendForm', 1, 15],
  ['graph', 14, 99, GRAPH_KEY, { accountKey: GRAPH_KEY, deviceState: 'account.deviceState' }],
  ['metadata', 15, 99],
  ['sendFormDrafts', 16, 99],
  ['coinmarketTrades', 17, 99, 'key'],
];

type Records = [store: string, value: unknown, key?: string][];

/**
 * Each database gets a random name, so the tests share no records. It is closed at the end, since
 * an open connection would block the upgrade that follows.
 */
const createOld = async (version: number, records: Records) => {
  const name = crypto.randomUUID();
  const db = await openDB(name, version, {
    upgrade: (created) => {
      for (const [store, from, to, keyPath, indexes = {}] of OLD_STORES) {
        // Both bounds are inclusive: version 13 still has sendForm but not graph, which begins at
        // 14, while version 16 has sendFormDrafts in place of sendForm.
        if (version < from || version > to) continue;
        const made = created.createObjectStore(store, { keyPath });
        for (const [index, path] of Object.entries(indexes)) made.createIndex(index, path);
      }
    },
  });
  // Stores with a key path take the key from the value, so their records come without one.
  for (const [store, value, key] of records) await db.put(store, value, key);
  db.close();
  return name;
};

const startFrom = async (version: number, records: Records) => {
  const app = createStoredApp(await createOld(version, records));
  // Asked for before the start, so that a start that throws leaves no database behind.
  removeAfterTest(app.db);
  await app.start();
  return app;
};

/**
 * Gives one row a store: its name, its key path and its indexes with theirs. IndexedDB lists the
 * names of both in sorted order, so two schemas can be compared whatever the order of creation.
 */
const describeSchema = async (storage: IndexedDbStorage) => {
  const db = await storage.getDB();
  return [...db.objectStoreNames].map((name) => {
    const { store } = db.transaction(name);
    return [name, store.keyPath, [...store.indexNames].map((index) => [index, store.index(index).keyPath])];
  });
};

const DEVICE: Records = [['devices', createDevice({ state: STATE, instance: 2, remember: true }), STATE]];

afterEach(() => void vi.restoreAllMocks());

// An empty list demands that no device is left, as from version 5. From 13 and 16, the device with
// instance 2 must come out with wallet number 2.
test.each([
  [5, []],
  [13, [{ walletNumber: 2 }]],
  [16, [{ walletNumber: 2 }]],
  [21, [{ state: STATE }]],
])('version %i ends with the stores of a new database', async (version, devices) => {
  const app = await startFrom(version, DEVICE);
  const schema = await describeSchema(app.db);
  // Version 21 starts with 12 of the old stores, so the migration has to add to them. The fixed
  // number also keeps the comparison below from passing on two schemas that lack the same store.
  expect(schema).toHaveLength(14);
  const empty = removeAfterTest(createDatabase(() => {}, crypto.randomUUID()));
  expect(schema).toEqual(await describeSchema(empty));
  expect(app.getState().devices).toMatchObject(devices);
  expect(app.getState().orvel.storageLoaded).toBe(true);
});

test('the records of version 13 get what later releases have added', async () => {
  // Amounts are in the smallest unit here: with eight decimals, 150000000 becomes 1.5 and 1
  // becomes 0.00000001.
  const details = { vin: [{ value: '150000000' }], vout: [], totalInput: '150000000', totalOutput: '1' };
  const { getState } = await startFrom(13, [
    ['devices', { ...createDevice({ state: STATE }), metadata: undefined }, STATE],
    ['accounts', { ...createAccount(), key: undefined, metadata: undefined }],
    ['txs', { order: 0, tx: { ...createTransaction(), details } }],
    ['fiatRates', { symbol: 'btc' }, 'btc'],
  ]);
  const { devices, wallet } = getState();
  const { key } = createAccount();
  expect(devices[0]?.metadata).toEqual({ status: 'disabled' });
  expect(wallet.accounts).toMatchObject([{ key, metadata: { key: 'xpub', aesKey: '', outputLabels: {} } }]);
  expect(wallet.transactions.transactions[key]?.[0]?.details).toMatchObject({
    vin: [{ value: '1.5' }],
    totalOutput: '0.00000001',
  });
  // The stored rate has nothing but a symbol, and no such entry may reach the state.
  expect(wallet.fiat.coins).toEqual([]);
});

// A sent Bitcoin amount still includes the fee: 0.3 - 0.1 = 0.2, with 0.3 in all. For XRP and a
// successful Ethereum payment the fee comes on top: 0.3 + 0.1 = 0.4. With status 0 or with tokens
// the total stays 0.3, and a total that is already there, like 9, is kept along with the amount.
test.each([
  [{ symbol: 'btc', type: 'sent' }, '0.2', '0.3'],
  [{ symbol: 'btc', type: 'recv' }, '0.3', '0.3'],
  [{ symbol: 'xrp', type: 'sent' }, '0.3', '0.4'],
  [{ symbol: 'eth', type: 'sent', ethereumSpecific: { status: 1 } }, '0.3', '0.4'],
  [{ symbol: 'eth', type: 'sent', ethereumSpecific: { status: 0 } }, '0.3', '0.3'],
  [{ symbol: 'eth', type: 'sent', ethereumSpecific: { status: 1 }, tokens: [{}] }, '0.3', '0.3'],
  [{ symbol: 'btc', type: 'sent', totalSpent: '9' }, '0.3', '9'],
])('in version 16 %j of 0.3 with a fee of 0.1 becomes %s, in all %s', async (fields, amount, totalSpent) => {
  // The row's fields come last, so that its own totalSpent can replace the undefined one.
  const tx = { ...createTransaction({ amount: '0.3', fee: '0.1', totalSpent: undefined }), ...fields };
  const { db } = await startFrom(16, [['txs', { order: 0, tx }]]);
  expect(await db.getItemsExtended('txs')).toMatchObject([{ tx: { amount, totalSpent } }]);
});

test('in version 21 Litecoin changes its account type and is searched again', async () => {
  const { getState } = await startFrom(21, [
    ['accounts', createAccount({ symbol: 'btc' })],
    ['accounts', createAccount({ symbol: 'ltc' })],
    ['discovery', { deviceState: 'a', networks: ['btc'], index: 3, loaded: 3 }],
    ['discovery', { deviceState: 'b', networks: ['btc', 'ltc'], index: 3, loaded: 3 }],
  ]);
  const { accounts, discovery } = getState().wallet;
  expect(accounts.map(({ accountType }) => accountType)).toEqual(['normal', 'segwit']);
  // Only the discovery that includes Litecoin begins again: a keeps 3 + 3 = 6, b falls to 0.
  expect(discovery.map(({ index, loaded }) => index + loaded)).toEqual([6, 0]);
});

test('a migration that fails leaves the old database whole', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The discovery record has no networks, which makes the migration throw. The device is there to
  // show whether a part of the work was kept.
  const app = await startFrom(16, [...DEVICE, ['discovery', { deviceState: 'without networks' }]]);
  expect(app.getState().orvel.storageLoaded).toBe(false);
  // Opened without a version, the database keeps the one it has, so 16 means that the upgrade was
  // undone.
  const db = await openDB(app.db.dbName);
  expect(db.version).toBe(16);
  expect(await db.get('devices', STATE)).not.toHaveProperty('walletNumber');
  db.close();
});

test('the database of a newer release is deleted, and the application restarts once', async () => {
  // Version 25 only has to be higher than the current one.
  const name = await createOld(25, DEVICE);
  const restart = vi.fn();
  const db = removeAfterTest(createDatabase(restart, name));
  // Both calls share one opening, so both fail with its error and the restart is asked for once.
  // The error is passed on even though the deletion has succeeded.
  const outcomes = await Promise.allSettled([db.getDB(), db.getItemsExtended('devices')]);
  expect(outcomes).toMatchObject(Array(2).fill({ reason: { name: 'VersionError' } }));
  expect(restart).toHaveBeenCalledOnce();
  expect((await indexedDB.databases()).map((known) => known.name)).not.toContain(name);
});
