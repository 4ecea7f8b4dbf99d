/*
 * Runs a list of changes inside one transaction opened by the caller and resolves once that
 * transaction has completed. Puts are issued without waiting for each; their results are read
 * after the end and become the returned keys and the messages for other pages.
 */
import { wrap } from 'idb';
import type { Change, StoreName } from './DatabaseSchema.ts';

interface Outcome {
  /** Of the records that were put. */
  keys: IDBValidKey[];
  /** What other pages are told. */
  messages: { store: StoreName; keys: unknown[] }[];
}

/** Makes the changes in their order and waits until they are stored. When one fails, none is made. */
export const applyChanges = async (transaction: IDBTransaction, changes: Change[]): Promise<Outcome> => {
  const puts: Partial<Record<StoreName, IDBRequest<IDBValidKey>[]>> = {};
  const removals: Outcome['messages'] = [];

  // Listens before the first request, so the end can't be missed while the loop awaits a read.
  const ended = new Promise<boolean>((resolve) => {
    transaction.oncomplete = () => resolve(true);
    transaction.onabort = () => resolve(false);
  });

  try {
    for (const change of changes) {
      const store = transaction.objectStore(change.store);
      switch (change.op) {
        case 'put':
        case 'add':
          puts[change.store] ??= [];
          puts[change.store]!.push(store[change.op](change.value, change.key));
          break;
        case 'delete':
          store.delete(change.key);
          break;
        case 'clear':
          store.clear();
          break;
        case 'deleteByIndex': {
          // Awaits only a request of this same transaction, which keeps it active for the deletes
          // that follow.
          const keys = await wrap(store.index(change.index).getAllKeys(change.key));
          for (const key of keys) store.delete(key);
          if (keys.length) removals.push({ store: change.store, keys });
          break;
        }
        case 'deleteByKeySuffix':
          for (const key of await wrap(store.getAllKeys()))
            if (String(key).endsWith(change.suffix)) store.delete(key);
      }
    }
  } catch (error) {
    // An exception thrown by a call, such as for an invalid key, doesn't abort by itself, and the
    // earlier requests would be stored. After a failed request the error is already set.
    if (!transaction.error) transaction.abort();
    throw transaction.error ?? error;
  }
  if (!(await ended)) throw transaction.error ?? new DOMException('The write was aborted', 'AbortError');

  const additions = Object.entries(puts).map(([store, requests]) => ({
    store: store as StoreName,
    keys: requests.map(({ result }) => result),
  }));
  // Keys are grouped by store: puts of a in txs, b in accounts and c in txs give a, c, b.
  return { keys: additions.flatMap(({ keys }) => keys), messages: [...removals, ...additions] };
};
