/*
 * Opens a database in the IndexedDB factory it is given and returns the connection wrapped by idb,
 * passing the browser's events on to optional callbacks.
 */
import { type IDBPDatabase, type IDBPTransaction, type OpenDBCallbacks, wrap } from 'idb';
import type { DatabaseSchema, StoreName } from './DatabaseSchema.ts';

export type Connection = IDBPDatabase<DatabaseSchema>;
export type UpgradeTransaction = IDBPTransaction<DatabaseSchema, StoreName[], 'versionchange'>;

export type Upgrade = (
  db: Connection,
  oldVersion: number,
  newVersion: number | null,
  transaction: UpgradeTransaction,
) => Promise<void> | void;

/** The library's own function knows only the storage that every page has. */
export const openIn = async (
  factory: IDBFactory,
  name: string,
  version: number,
  { upgrade, blocked, blocking, terminated }: OpenDBCallbacks<DatabaseSchema> = {},
): Promise<Connection> => {
  const request = factory.open(name, version);
  // The request has a transaction only while this event is handled. Handlers are set before the
  // first await, so none of the request's events is missed.
  request.onupgradeneeded = (event) =>
    upgrade?.(
      wrap(request.result) as never,
      event.oldVersion,
      event.newVersion,
      wrap(request.transaction!) as never,
      event,
    );
  request.onblocked = (event) => blocked?.(event.oldVersion, event.newVersion, event);
  // Resolves only after an upgrade has committed; a failed upgrade rejects.
  const db = (await wrap(request)) as unknown as Connection;
  db.onclose = () => terminated?.();
  // The new version is null when the database is to be deleted.
  db.onversionchange = (event) => blocking?.(event.oldVersion, event.newVersion, event);
  return db;
};
