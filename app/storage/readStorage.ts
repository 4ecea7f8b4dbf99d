import { repairRecord } from '../services/readPartnerAnswer.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import type { IndexedDbStorage } from './IndexedDbStorage.ts';
import { isSoundRecord } from './isSoundRecord.ts';
import { convertAccount, convertDevice, convertLabeling, type Keyring, unsealWith } from './secrets.ts';
import { buildTransactionMap, findFirstOrders } from './transactionRows.ts';

const toRecord = <Value>(items: { key: string; value: Value }[]): Record<string, Value> =>
  Object.fromEntries(items.map(({ key, value }) => [key, value]));

const keepSound = <Value>(records: Value[]): Value[] => records.filter((record) => isSoundRecord(record));

/** What is left out comes again with the next refresh. */
const repairAccount = (account: Account): Account => {
  const { tokens, utxo, addresses, recent } = account;
  return {
    ...account,
    // Nobody knows whether they have left.
    ...(recent && { recent: recent.map(({ isLeaving: _, ...payment }) => payment) }),
    tokens: keepSound(tokens),
    utxo: utxo && keepSound(utxo),
    addresses: addresses && {
      change: keepSound(addresses.change),
      used: keepSound(addresses.used),
      unused: keepSound(addresses.unused),
    },
  };
};

/** Earlier releases have stored what strangers seemed to send from the account: nothing, to look-alike addresses. */
const dropFakes = (tx: WalletTransaction): WalletTransaction => {
  const isFake = ({ type, amount }: WalletTransaction['tokens'][number]) =>
    type !== 'recv' && !Number(amount);
  return tx.type === 'recv' && tx.tokens?.some(isFake)
    ? { ...tx, tokens: tx.tokens.filter((token) => !isFake(token)) }
    : tx;
};

type Awaiting<Fields> = { [Name in keyof Fields]: Awaited<Fields[Name]> };

const awaitFields = async <Fields extends object>(fields: Fields) =>
  Object.fromEntries(
    await Promise.all(Object.entries(fields).map(async ([name, value]) => [name, await value])),
  ) as Awaiting<Fields>;

export const loadOrvelSettings = (db: IndexedDbStorage) => db.getItemByPK('orvelSettings', 'orvel');

/** Every store, with the secrets unsealed. */
export const readStorage = (db: IndexedDbStorage, keyring?: Keyring) => {
  const unseal = unsealWith(keyring);
  return awaitFields({
    orvel: loadOrvelSettings(db),
    devices: db
      .getItemsExtended('devices')
      .then((devices) => Promise.all(devices.map((device) => convertDevice(device, unseal)))),
    accounts: db
      .getItemsExtended('accounts')
      .then((accounts) =>
        Promise.all(accounts.map((account) => convertAccount(repairAccount(account), unseal))),
      ),
    metadata: db.getItemByPK('metadata', 'state').then((record) => record && convertLabeling(record, unseal)),
    discovery: db.getItemsExtended('discovery'),
    walletSettings: db.getItemByPK('walletSettings', 'wallet'),
    fiatRates: db.getItemsExtended('fiatRates').then(keepSound),
    trades: db
      .getItemsExtended('coinmarketTrades')
      .then((trades) => trades.map((trade) => ({ ...trade, data: repairRecord(trade.data) }))),
    // Earlier releases have also stored histories that were loading, which would never end.
    graph: db
      .getItemsExtended('graph')
      .then((graphs) =>
        graphs.filter(({ isLoading, data }) => !isLoading && data.every((entry) => isSoundRecord(entry))),
      ),
    analytics: db.getItemByPK('analytics', 'orvel'),
    messageSystem: db.getItemByPK('messageSystem', 'orvel'),
    sendFormDrafts: db.getItemsWithKeys('sendFormDrafts').then(toRecord),
    formDrafts: db.getItemsWithKeys('formDrafts').then(toRecord),
    transactions: db.getItemsExtended('txs').then((rows) => {
      const firstOrders = findFirstOrders(rows);
      const sound = rows
        .filter(({ tx }) => isSoundRecord(tx))
        .map(({ tx, order }) => ({ order, tx: dropFakes(tx) }));
      return { firstOrders, map: buildTransactionMap(sound, firstOrders) };
    }),
  });
};

export type StoredState = Awaited<ReturnType<typeof readStorage>>;
