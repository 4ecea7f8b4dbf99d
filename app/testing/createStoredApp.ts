import { loadStorage } from '../actions/storage/loadStorage.ts';
import { openDatabase } from '../actions/storage/openDatabase.ts';
import type { DesktopApi } from '../services/DesktopApi.ts';
import type { AppDevice } from '../state/AppDevice.ts';
import type { Account } from '../state/wallet/Account.ts';
import { createDatabase } from '../storage/createDatabase.ts';
import type { Keyring } from '../storage/secrets.ts';
import { WALLET_CONSTANTS } from '../tables/WALLET_CONSTANTS.ts';
import { createTestStore } from './createTestStore.ts';
import { createReport, createTransaction } from './records.ts';

/** A page of an account's history; the txid of each transaction ends with its place. */
export const createPage = ({ descriptor, symbol, deviceState }: Account, page: number) =>
  Array.from({ length: WALLET_CONSTANTS.TXS_PER_PAGE }, (_, i) => {
    const place = (page - 1) * WALLET_CONSTANTS.TXS_PER_PAGE + i;
    const txid = `${descriptor}:${place}`;
    return createTransaction({ descriptor, symbol, deviceState, txid, blockHeight: 700_000 - place });
  });

/** A real store on the browser's database of this name. Another one of the same name is the next start. */
export const createStoredApp = (name: string, keyring?: Keyring, restart = () => {}) => {
  const db = createDatabase(restart, name);
  const desktop = keyring && { clearOldDatabase: () => {}, clearProfile: () => {}, ...keyring };
  const store = createTestStore({}, { services: { db, desktop: desktop as DesktopApi | undefined } });
  const findWallet = (deviceState: string) =>
    store.getState().devices.find(({ state }) => state === deviceState)!;

  return {
    ...store,
    db,
    findWallet,
    start: async () => {
      await store.dispatch(openDatabase());
      await store.dispatch(loadStorage());
    },
    /** Plugs in a device of its own and opens the wallet. */
    openWallet: (deviceState: string): AppDevice => {
      const id = deviceState.split(/[@:]/)[1];
      store.dispatch({ type: 'device-connect', payload: createReport({ id, path: id }) });
      const payload = store.getState().devices.find((device) => device.id === id)!;
      store.dispatch({ type: '@orvel/auth-device', payload, state: deviceState });
      return findWallet(deviceState);
    },
    addPage: (account: Account, page: number) =>
      store.dispatch({ type: '@transaction/add', account, page, transactions: createPage(account, page) }),
    /** Waits for every write that was asked for. */
    settle: async () => {
      await db.renewal;
      const connection = await db.write([]).then(() => db.getDB());
      await connection.transaction([...connection.objectStoreNames], 'readwrite').done;
    },
  };
};

export type StoredApp = ReturnType<typeof createStoredApp>;
