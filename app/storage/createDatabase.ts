import { DATABASE_NAME, DATABASE_VERSION } from './DatabaseSchema.ts';
import { IndexedDbStorage } from './IndexedDbStorage.ts';
import { migrate } from './migrate.ts';

/** `restart` is called after the database of a newer release was deleted. */
export const createDatabase = (restart: () => void, name = DATABASE_NAME): IndexedDbStorage =>
  new IndexedDbStorage(name, DATABASE_VERSION, migrate, restart);
