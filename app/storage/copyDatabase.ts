import { unwrap } from 'idb';
import { applyChanges } from './applyChanges.ts';
import type { Change, StoreName } from './DatabaseSchema.ts';
import { type Connection, openIn, type Upgrade } from './openIn.ts';
import { UNFINISHED_VERSION } from './places.ts';
import { readChunks } from './readChunks.ts';

const copyStore = async (from: Connection, to: Connection, name: StoreName) => {
  for await (const { keys, values } of readChunks(from, name)) {
    // Whatever the user does goes first.
    await scheduler.postTask(() => {}, { priority: 'background' });
    const { store, done } = to.transaction(name, 'readwrite');
    done.catch(() => {}); // When a record can't be put, nobody waits for it.
    keys.forEach(
      (key, i) => void store.put(values[i]!, store.keyPath === null ? (key as string) : undefined),
    );
    await done;
  }
};

/** Copies all records into another place. What is written meanwhile is missing there. */
export const draftCopy = async (
  from: Connection,
  factory: IDBFactory,
  createStores: Upgrade,
): Promise<Connection> => {
  const draft = await openIn(factory, from.name, UNFINISHED_VERSION, { upgrade: createStores });
  for (const store of from.objectStoreNames) await copyStore(from, draft, store);
  // The mark was for the old files.
  await draft.delete('analytics', 'remains');
  return draft;
};

/** Adds what is missing. Only then the copy gets the version that makes it count. */
export const finishCopy = async (
  draft: Connection,
  factory: IDBFactory,
  version: number,
  missing: Change[],
): Promise<void> => {
  const changes = missing.map((change) => (change.op === 'add' ? { ...change, op: 'put' as const } : change));
  await applyChanges(unwrap(draft).transaction([...draft.objectStoreNames], 'readwrite'), changes);
  draft.close();
  (await openIn(factory, draft.name, version)).close();
};

/** With a write that waits for the disk, all earlier ones get there. */
export const flush = async (db: Connection): Promise<void> => {
  const { store, done } = db.transaction('analytics', 'readwrite', { durability: 'strict' });
  const mark = await store.get('remains');
  void store.put({}, 'remains');
  if (!mark) void store.delete('remains');
  await done;
};
