import type { StoreName, ValueOf } from './DatabaseSchema.ts';
import type { Connection } from './openIn.ts';

/** Few enough records that neither reading nor writing them holds the page. */
const SIZE = 100;

/** All records of a store with their keys, a part at a time. */
export async function* readChunks<Store extends StoreName>(
  db: Connection,
  name: Store,
): AsyncGenerator<{ keys: IDBValidKey[]; values: ValueOf<Store>[] }> {
  for (let range: IDBKeyRange | undefined; ; ) {
    const { store } = db.transaction(name);
    const [keys, values] = await Promise.all([store.getAllKeys(range, SIZE), store.getAll(range, SIZE)]);
    if (keys.length) yield { keys, values };
    if (keys.length < SIZE) return;
    range = IDBKeyRange.lowerBound(keys.at(-1), true);
  }
}
