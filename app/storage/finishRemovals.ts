import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { IndexedDbStorage } from './IndexedDbStorage.ts';
import { removeFiatRate } from './settingsChanges.ts';
import { forgetDeviceInstance } from './walletChanges.ts';

const getPrefix = ({ dbName }: IndexedDbStorage) => `${dbName}/removal/`;

/** Notes stay readable in the browser's files, so they name no wallet. */
export const getRemovalNote = (db: IndexedDbStorage, deviceState: string): string =>
  getPrefix(db) + bytesToHex(sha256(utf8ToBytes(deviceState)));

/** For a wallet that is kept after all. */
export const cancelRemoval = (db: IndexedDbStorage, deviceState: string): void =>
  localStorage.removeItem(getRemovalNote(db, deviceState));

/** Removes the wallets whose removal was cut off by the end of the page. */
export const finishRemovals = async (db: IndexedDbStorage): Promise<void> => {
  const notes = Object.entries(localStorage).filter(([note]) => note.startsWith(getPrefix(db)));
  if (notes.length) {
    const devices = await db.getItemsWithKeys('devices');
    // They are soon fetched again, and some may be of tokens that only a removed wallet has held.
    const rates = await db.getItemsExtended('fiatRates');
    await db.write(rates.filter(({ tokenAddress }) => tokenAddress).flatMap(removeFiatRate));
    for (const [note, changes] of notes) {
      const wallets = devices.filter(({ key }) => getRemovalNote(db, key) === note);
      // 22.1.0 noted the changes themselves, under names that tell nothing.
      const removal = changes
        ? JSON.parse(changes)
        : wallets.flatMap(({ value }) => forgetDeviceInstance(value));
      await db.removeDurably(removal, note);
    }
  }
};
