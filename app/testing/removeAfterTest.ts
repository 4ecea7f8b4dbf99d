import { onTestFinished } from 'vitest';
import type { IndexedDbStorage } from '../storage/IndexedDbStorage.ts';
import { deletePlace, findPlace } from '../storage/places.ts';

/**
 * Removes a test's database with its storage bucket. Without a profile, Chromium allows only about three buckets for
 * each GB of memory.
 */
export const removeAfterTest = (db: IndexedDbStorage): IndexedDbStorage => {
  onTestFinished(async () => {
    await db.renewal;
    db.db?.close();
    // The test may have moved or removed it, and its next start too.
    await deletePlace(await findPlace(db.dbName), db.dbName);
  });
  return db;
};
