/*
 * Runs the storage from createDatabase against the browser's IndexedDB: a shared opening, batches
 * that succeed or fail whole, access through indexes, and change messages. Each test makes its own
 * storage with a random id, and awaits its writes in turn because later expectations count what
 * earlier steps left.
 */
import { expect, test, vi } from 'vitest';
import { createPage } from '../testing/createStoredApp.ts';
import { createAccount } from '../testing/records.ts';
import { removeAfterTest } from '../testing/removeAfterTest.ts';
import { createDatabase } from './createDatabase.ts';
import type { TransactionRow } from './DatabaseSchema.ts';
import type { ChangeMessage } from './IndexedDbStorage.ts';

const createEmpty = () => removeAfterTest(createDatabase(() => {}, crypto.randomUUID()));

const createRows = (descriptor: string) =>
  createPage(createAccount({ descriptor }), 1)
    .slice(0, 4)
    .map((tx, order) => ({ tx, order }));

const idsOf = (rows: TransactionRow[]) => rows.map(({ tx }) => tx.txid);

test('the first calls share one opening', async () => {
  const open = vi.spyOn(IDBFactory.prototype, 'open');
  const db = createEmpty();
  await Promise.all([db.getDB(), db.addItem('accounts', createAccount()), db.getItemsExtended('txs')]);
  expect(open).toHaveBeenCalledOnce();
  open.mockRestore();
});

test('one record that cannot be added keeps the others out too, and later writes go on', async () => {
  const db = createEmpty();
  const rows = createRows('a');
  // Row 3 is the last of the batch, so rows 0 to 2 are added before the clash. The count of 1
  // proves that they were rolled back.
  await db.addItem('txs', rows[3]!);
  await expect(db.addItems('txs', rows)).rejects.toMatchObject({ name: 'ConstraintError' });
  expect(await db.getItemsExtended('txs')).toHaveLength(1);
  await db.addItems('txs', rows, true);
  expect(await db.getItemsExtended('txs')).toHaveLength(4);
});

test('records are listed, changed and removed by an index', async () => {
  const db = createEmpty();
  await db.addItems('txs', [...createRows('a'), ...createRows('b')]);
  // Account "a" has four rows; skipping two leaves two, though three are asked for.
  const slice = await db.getItemsExtended('txs', 'accountKey', { key: 'a', offset: 2, count: 3 });
  expect(idsOf(slice)).toEqual(['a:2', 'a:3']);
  expect(idsOf(await db.getItemsExtended('txs', 'txid', { reverse: true }))[0]).toBe('b:3');

  await db.updateItemByIndex('txs', 'txid', 'b:0', { order: 9 });
  expect(await db.getItemByIndex('txs', 'order', 9)).toMatchObject({ tx: { txid: 'b:0' } });

  // Order 1 belongs to both a:1 and b:1, so eight rows become six.
  await db.removeItemByIndex('txs', 'order', 1);
  expect(await db.getItemsExtended('txs')).toHaveLength(6);
  await db.clearStores();
  expect(await db.getItemsExtended('txs')).toEqual([]);
});

test('other pages hear of what was written, and of nothing else', async () => {
  const db = createEmpty();
  const key = crypto.randomUUID();
  const heard: ChangeMessage[] = [];
  createEmpty().onChange(({ data }) => heard.push(data));
  // The empty write goes first: once the message of the second write is heard, one for the first
  // would have come already.
  await db.addItems('formDrafts', []);
  await db.addItem('formDrafts', {}, key);
  await expect.poll(() => heard).toContainEqual({ store: 'formDrafts', keys: [key] });
  expect(heard).not.toContainEqual({ store: 'formDrafts', keys: [] });
});
