// Deleting a record or a database leaves it readable in the browser's files. Only a storage bucket takes its files
// along, so the database lies in one, and moves to the next when something in it has to be gone.

interface Bucket {
  readonly indexedDB: IDBFactory;
}

interface BucketManager {
  open(name: string, options?: { persisted?: boolean }): Promise<Bucket>;
  keys(): Promise<string[]>;
  delete(name: string): Promise<void>;
}

/** Where a database lies. Without a bucket that is the storage that every page has. */
export interface Place {
  factory: IDBFactory;
  bucket?: string;
}

/** A copy has this version until it is whole. */
export const UNFINISHED_VERSION = 1;

/** Absent in older browsers. */
const getBuckets = () => (navigator as Navigator & { storageBuckets?: BucketManager }).storageBuckets;

const getNumber = (bucket = '') => Number(/\d+$/.exec(bucket)?.[0] ?? 0);

const holdsWhole = async (factory: IDBFactory, database: string) =>
  (await factory.databases()).some(
    ({ name, version = 0 }) => name === database && version > UNFINISHED_VERSION,
  );

const openBucket = async (buckets: BucketManager, name: string): Promise<Place> => ({
  factory: (await buckets.open(name, { persisted: true })).indexedDB,
  bucket: name,
});

// The browser releases the locks of a page that ends.

/** Only a page that hangs keeps the others waiting for so long. */
const TIMEOUT = 10_000;

/** Waits while another page looks for the place or changes it. */
const lockPlace = <Result>(
  database: string,
  work: () => Promise<Result>,
  onBlocked?: () => void,
): Promise<Result> => {
  const timer = setTimeout(() => onBlocked?.(), TIMEOUT);
  return navigator.locks.request(`${database}/place`, () => {
    clearTimeout(timer);
    return work();
  }) as Promise<Result>;
};

/** Tells the other pages until this one ends. */
const markUse = (database: string) =>
  new Promise<void>((resolve) => {
    void navigator.locks.request(`${database}/use`, { mode: 'shared' }, () => {
      resolve();
      return new Promise(() => {});
    });
  });

const isUsedElsewhere = async (database: string) => {
  const { held = [] } = await navigator.locks.query();
  const users = held.filter(({ name }) => name === `${database}/use`);
  return new Set(users.map(({ clientId }) => clientId)).size > 1;
};

const findWhole = async (buckets: BucketManager, database: string): Promise<Place> => {
  const names = (await buckets.keys())
    .filter((name) => name.replace(/-\d+$/, '') === database)
    .sort((a, b) => getNumber(b) - getNumber(a));
  const places = await Promise.all(names.map((name) => openBucket(buckets, name)));
  for (const place of [...places, { factory: indexedDB, bucket: undefined }]) {
    if (!(await holdsWhole(place.factory, database))) continue;
    // Another place may be the copy that another page is making.
    const others = (await isUsedElsewhere(database)) ? [] : names.filter((name) => name !== place.bucket);
    for (const name of others) await buckets.delete(name);
    return place;
  }
  return places[0] ?? openBucket(buckets, `${database}-1`);
};

/** Finds the newest whole copy. Only beside one, what an interrupted move has left of others is removed. */
export const findPlace = async (database: string, onBlocked?: () => void): Promise<Place> => {
  const buckets = getBuckets();
  if (!buckets) return { factory: indexedDB };
  const find = async () => {
    await markUse(database);
    return findWhole(buckets, database);
  };
  return lockPlace(database, find, onBlocked);
};

/** Nothing when the browser has no buckets, or when another page would go on writing to the old place. */
export const openNextPlace = async (database: string, { bucket }: Place): Promise<Place | undefined> => {
  const buckets = getBuckets();
  if (!buckets || (await isUsedElsewhere(database))) return undefined;
  const next = `${database}-${getNumber(bucket) + 1}`;
  await buckets.delete(next);
  return openBucket(buckets, next);
};

/** Pages that start meanwhile wait, and find the new place. With one that has begun to use the old, that stays. */
export const changePlace = (database: string, change: () => Promise<void>): Promise<void> =>
  lockPlace(database, async () => {
    if (!(await isUsedElsewhere(database))) await change();
  });

export const deleteDatabase = (factory: IDBFactory, name: string): Promise<void> =>
  new Promise((resolve, reject) => {
    const request = factory.deleteDatabase(name);
    request.onsuccess = () => resolve();
    request.onerror = () => reject(request.error);
  });

/** Also one whose database is still open. */
export const deleteBucket = async ({ bucket }: Place): Promise<void> => {
  if (bucket) await getBuckets()?.delete(bucket);
};

export const deletePlace = async (place: Place, database: string): Promise<void> => {
  await deleteDatabase(place.factory, database);
  await deleteBucket(place);
};
