import { openDB, unwrap } from 'idb';
import { getUserAgent } from '../utils/env/environment.ts';
import { applyChanges } from './applyChanges.ts';
import { draftCopy, finishCopy, flush } from './copyDatabase.ts';
import type { Change, IndexOf, KeyOf, StoreName, ValueOf } from './DatabaseSchema.ts';
import { holdOpen } from './holdOpen.ts';
import { type Connection, openIn, type Upgrade } from './openIn.ts';
import {
  changePlace,
  deleteBucket,
  deleteDatabase,
  deletePlace,
  findPlace,
  openNextPlace,
  type Place,
} from './places.ts';
import { readChunks } from './readChunks.ts';

export interface ChangeMessage {
  store: StoreName;
  /** The primary keys of the records that were put or removed by an index; after an update, the record. */
  keys: unknown[];
}

interface Filters {
  /** The first member of a compound index key. */
  key?: IDBValidKey;
  offset?: number;
  count?: number;
  reverse?: boolean;
}

/** The page's database: opens it on first use, and keeps writes in the order in which they were asked for. */
export class IndexedDbStorage {
  supported?: boolean;
  db: Connection | null = null;
  /** Another page holds an older version open. Like the next, it stays set until the page ends. */
  blocked = false;
  /** Another page waits for a newer version. */
  blocking = false;
  /** Settles when nothing of what was removed before this start is left in the files. */
  renewal?: Promise<void>;
  readonly broadcastChannel = new BroadcastChannel('storageChangeEvent');

  readonly dbName: string;
  readonly version: number;
  readonly onUpgrade: Upgrade;
  readonly onDowngrade: () => void;
  onBlocked?: () => void;
  onBlocking?: () => void;

  #availability?: Promise<boolean>;
  #place?: Place;
  #writtenDuringMove?: Change[][];
  #opening?: Promise<Connection>;
  #isRemoved = false;
  /** Settles when the last write has begun its transaction; from there on the database keeps the order. */
  #lastBegun: Promise<unknown> = Promise.resolve();

  constructor(dbName: string, version: number, onUpgrade: Upgrade, onDowngrade: () => void) {
    this.dbName = dbName;
    this.version = version;
    this.onUpgrade = onUpgrade;
    this.onDowngrade = onDowngrade;
  }

  static async isDBAvailable(): Promise<boolean> {
    if (!getUserAgent().toLowerCase().includes('firefox')) return !!globalThis.indexedDB;
    // Its private windows have the interface and refuse to open anything.
    try {
      (await openDB('test')).close();
      return true;
    } catch {
      return false;
    }
  }

  /** Only during an upgrade. */
  static removeStores(db: Connection): void {
    for (const store of [...db.objectStoreNames]) db.deleteObjectStore(store);
  }

  isSupported(): Promise<boolean> {
    this.#availability ??= IndexedDbStorage.isDBAvailable().then((supported) => {
      if (!supported) console.warn("Couldn't get an access to IndexedDB.");
      this.supported = supported;
      return supported;
    });
    return this.#availability;
  }

  async isAccessible(): Promise<boolean> {
    return (await this.isSupported()) && !this.blocked && !this.blocking && !this.#isRemoved;
  }

  notify(store: StoreName, keys: unknown[]): void {
    this.broadcastChannel.postMessage({ store, keys } satisfies ChangeMessage);
  }

  /** Hears of the writes of other pages. */
  onChange(handler: (event: MessageEvent<ChangeMessage>) => void): void {
    this.broadcastChannel.onmessage = handler;
  }

  closeAfterTimeout(delay = 1000): void {
    setTimeout(() => this.db?.close(), delay);
  }

  getDB(): Promise<Connection> {
    this.#opening ??= this.#open().catch((error) => {
      this.#opening = undefined;
      throw error;
    });
    return this.#opening;
  }

  async #open(): Promise<Connection> {
    const blocked = () => {
      this.blocked = true;
      this.onBlocked?.();
      this.closeAfterTimeout();
    };
    this.#place ??= await findPlace(this.dbName, blocked);
    const { factory } = this.#place;
    try {
      this.db = await openIn(factory, this.dbName, this.version, {
        upgrade: (db, oldVersion, newVersion, transaction) => {
          transaction.done.catch(() => {}); // The opening fails with it.
          if (!oldVersion && localStorage.getItem(this.#mark) !== null) {
            console.error('Storage: The database is gone');
            return transaction.abort();
          }
          const run = async () => this.onUpgrade(db, oldVersion, newVersion, transaction);
          run().catch((error) => {
            console.error('Storage: Migration failed:', error);
            // Half a migration under the new version number would never be finished.
            if (!transaction.error) transaction.abort();
          });
        },
        blocked,
        blocking: () => {
          this.blocking = true;
          this.onBlocking?.();
          this.closeAfterTimeout();
        },
        terminated: () => {
          this.db = null;
          this.#opening = undefined;
          console.warn('Unexpected IDB close');
        },
      });
      localStorage.setItem(this.#mark, '');
      return this.db;
    } catch (error) {
      if ((error as Error).name === 'VersionError') {
        this.acceptLoss();
        await deleteDatabase(factory, this.dbName);
        console.warn('IndexedDB was deleted because your version is higher than it should be (downgrade)');
        this.onDowngrade();
      }
      throw error;
    }
  }

  /** Outside of the database: the browser puts an empty one in the place of one that it has lost. */
  get #mark(): string {
    return `${this.dbName}/exists`;
  }

  /** Lets the next opening begin anew. */
  acceptLoss(): void {
    localStorage.removeItem(this.#mark);
  }

  /** Its files can be deleted. Known once the database is open. */
  get isInBucket(): boolean {
    return !!this.#place?.bucket;
  }

  /**
   * Moves the database to new files and deletes the old ones, which still hold what was removed from it.
   * First a copy is drafted while the database stays in use. Behind every write that has begun, the copy then gets what
   * was written meanwhile and takes the database's place; later writes wait for that and go to the copy. It counts only
   * once it is whole, so after a move that fails or is cut short, everything is where it was.
   */
  async renewFiles(): Promise<void> {
    const from = await this.getDB();
    const place = this.#place!;
    const next = await openNextPlace(this.dbName, place);
    if (!next) return;
    const missing: Change[][] = [];
    this.#writtenDuringMove = missing;
    try {
      const draft = await draftCopy(from, next.factory, this.onUpgrade);
      await changePlace(this.dbName, async () => {
        const moved = this.#lastBegun.then(async () => {
          // This transaction ends behind every write that has begun; later ones wait.
          await from.transaction([...from.objectStoreNames], 'readwrite').done;
          if (!(await this.isAccessible())) throw new Error('The database is no longer in use');
          await finishCopy(draft, next.factory, this.version, missing.flat());
          if (this.#isRemoved) throw new Error('The database was removed');
          // The next start reads the copy, so every later write belongs there, whatever else fails.
          from.close();
          this.#place = next;
          this.#opening = undefined;
        });
        this.#lastBegun = moved.catch(() => {});
        await moved;
        await flush(await this.getDB());
        await deletePlace(place, this.dbName);
      });
    } finally {
      this.#writtenDuringMove = undefined;
      if (this.#place !== next) await deleteBucket(next);
    }
  }

  /**
   * Makes all the changes or none, after every earlier write, also when they aren't ready yet. Gives the primary
   * keys of the records that it has put. Does nothing once the database isn't accessible.
   */
  write(changes: Change[] | Promise<Change[]>): Promise<IDBValidKey[]> {
    const written = this.#write(changes);
    holdOpen(written);
    return written;
  }

  /**
   * For the removal of a wallet, which must hold although the window is closed at once: that waits for no transaction.
   * The removal is noted until it is made, and `finishRemovals` makes it at the next start.
   */
  async removeDurably(changes: Change[], note: string): Promise<void> {
    const written = this.write([...changes, { store: 'analytics', op: 'put', key: 'remains', value: {} }]);
    try {
      localStorage.setItem(note, '');
    } finally {
      await written;
      localStorage.removeItem(note);
    }
  }

  async #write(changes: Change[] | Promise<Change[]>): Promise<IDBValidKey[]> {
    const previous = this.#lastBegun;
    const begun = Promise.all([changes, previous]).then(async ([list]) => {
      if (!list.length || !(await this.isAccessible())) return undefined;
      const stores = [...new Set(list.map(({ store }) => store))];
      const transaction = unwrap(await this.getDB()).transaction(stores, 'readwrite');
      return {
        outcome: applyChanges(transaction, list).then((outcome) => {
          this.#writtenDuringMove?.push(list);
          return outcome;
        }),
      };
    });
    this.#lastBegun = Promise.allSettled([previous, begun]).then(() => undefined);
    const outcome = await (await begun)?.outcome;
    for (const { store, keys } of outcome?.messages ?? []) this.notify(store, keys);
    return outcome?.keys ?? [];
  }

  /** The connection, for a read that sees every earlier write. */
  async #read(): Promise<Connection> {
    await this.#lastBegun;
    return this.getDB();
  }

  async addItem<Store extends StoreName>(
    store: Store,
    value: ValueOf<Store>,
    key?: KeyOf<Store>,
    upsert = false,
  ): Promise<IDBValidKey | undefined> {
    return (await this.write([{ store, op: upsert ? 'put' : 'add', value, key } as Change]))[0];
  }

  async addItems<Store extends StoreName>(store: Store, values: ValueOf<Store>[], upsert = false) {
    await this.write(values.map((value) => ({ store, op: upsert ? 'put' : 'add', value }) as Change));
  }

  async getItemByPK<Store extends StoreName>(store: Store, key: KeyOf<Store>) {
    return (await this.#read()).get(store, key);
  }

  async getItemByIndex<Store extends StoreName>(store: Store, index: IndexOf<Store>, value: IDBValidKey) {
    return (await this.#read()).getFromIndex(store, index, IDBKeyRange.only(value));
  }

  /** Changes the first record that the index finds. */
  async updateItemByIndex<Store extends StoreName>(
    store: Store,
    index: IndexOf<Store>,
    value: IDBValidKey,
    fields: Partial<ValueOf<Store>>,
  ) {
    const transaction = (await this.#read()).transaction(store, 'readwrite');
    const cursor = await transaction.store.index(index).openCursor(IDBKeyRange.only(value));
    if (!cursor) return undefined;
    const record = Object.assign(cursor.value as object, fields) as ValueOf<Store>;
    this.notify(store, [record]);
    const [key] = await Promise.all([cursor.update(record), transaction.done]);
    return key;
  }

  async removeItemByPK<Store extends StoreName>(store: Store, key: KeyOf<Store>) {
    await this.write([{ store, op: 'delete', key } as Change]);
  }

  async removeItemByIndex<Store extends StoreName>(store: Store, index: IndexOf<Store>, key: IDBValidKey) {
    await this.write([{ store, op: 'deleteByIndex', index, key } as Change]);
  }

  /** The records of a store, in the order of an index when one is named. */
  async getItemsExtended<Store extends StoreName>(
    store: Store,
    index?: IndexOf<Store>,
    { key, offset = 0, count, reverse }: Filters = {},
  ): Promise<ValueOf<Store>[]> {
    const db = await this.#read();
    if (!index) {
      const chunks: ValueOf<Store>[][] = [];
      for await (const { values } of readChunks(db, store)) chunks.push(values);
      return chunks.flat();
    }
    if (key === undefined) {
      const records = await db.getAllFromIndex(store, index);
      return reverse ? records.reverse() : records;
    }
    // A list sorts behind every number and text.
    const range = IDBKeyRange.bound([key], [key, []]);
    return (await db.getAllFromIndex(store, index, range, count ? offset + count : undefined)).slice(offset);
  }

  async getItemsWithKeys<Store extends StoreName>(name: Store) {
    const { store } = (await this.#read()).transaction(name);
    const [keys, values] = await Promise.all([store.getAllKeys(), store.getAll()]);
    return keys.map((key, i) => ({ key, value: values[i] as ValueOf<Store> }));
  }

  async clearStores(stores?: StoreName[]): Promise<void> {
    const names = stores ?? [...(await this.getDB()).objectStoreNames];
    await this.write(names.map((store) => ({ store, op: 'clear' })));
  }

  /** Writes that still wait are dropped, and no later one brings the database back. */
  async removeDatabase(): Promise<void> {
    this.#isRemoved = true;
    this.db?.close();
    try {
      this.#place ??= await findPlace(this.dbName);
      await deletePlace(this.#place, this.dbName);
      this.acceptLoss();
    } catch (error) {
      // The database is still there, so it stays in use.
      this.#isRemoved = false;
      this.#opening = undefined;
      throw error;
    }
  }
}
