/*
 * Turns wallet state into lists of `Change` records and leaves applying them to the caller.
 * `rememberDevice` gathers the output of the save functions for one device state, while
 * `removeAccount` and `forgetDeviceInstance` build deletions from identities alone, without
 * looking at the wallet state. Saving and removing meet only in their keys: account paths, draft
 * keys and the device state. A change to how one side forms a key therefore has to be made on the
 * other side as well.
 */
import type { AppDevice } from '../state/AppDevice.ts';
import type { WalletState } from '../state/AppState.ts';
import type { Account, AccountIdentity } from '../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../state/wallet/DiscoveryRecord.ts';
import type { GraphData } from '../state/wallet/GraphState.ts';
import type { TransactionMap } from '../state/wallet/WalletTransaction.ts';
import { getAccountKey } from '../utils/account/accountIdentity.ts';
import { getAccountTransactions } from '../utils/account/getAccountTransactions.ts';
import { isTakingSeed } from '../utils/device/deviceTraits.ts';
import { COINMARKET_FORM_PREFIXES, getFormDraftKey } from '../utils/trade/getFormDraftKey.ts';
import type { AccountPath, Change } from './DatabaseSchema.ts';
import { diffTransactions } from './transactionRows.ts';

// The changes that keep a remembered wallet in the database, or take it out.

const getPath = ({ descriptor, symbol, deviceState }: AccountIdentity): AccountPath => [
  descriptor,
  symbol,
  deviceState,
];

/**
 * An account has one send draft, under its own key, and one trade draft for each prefix.
 * `forgetDeviceInstance` finds both kinds by a suffix of "-" and the device state, so these keys
 * have to go on ending that way.
 */
const getDraftKeys = (account: AccountIdentity) => {
  const send = getAccountKey(...getPath(account));
  return { send, trade: COINMARKET_FORM_PREFIXES.map((prefix) => getFormDraftKey(prefix, send)) };
};

/** As it will be at the next start: unplugged, and in the middle of nothing. */
export const saveDevice = ({ processMode: _, beforeBootloader, ...known }: AppDevice): Change[] => {
  // Fields of `beforeBootloader` win over the current ones, and without it the spread adds
  // nothing. The check for features and state comes after the merge, so it judges the device as it
  // would be stored.
  const device = { ...known, ...beforeBootloader };
  if (!device.features || !device.state) return [];
  // Until the device is unplugged, its session opens a hidden wallet without the passphrase.
  const features = {
    ...device.features,
    session_id: null,
    ...(isTakingSeed(device) && { recovery_mode: true }),
  };
  const value = { ...device, features, path: '', remember: true, connected: false, buttonRequests: [] };
  return [{ store: 'devices', op: 'put', key: device.state, value }];
};

export const saveAccounts = (accounts: Account[]): Change[] =>
  accounts.map((value) => ({ store: 'accounts', op: 'put', value }));

/**
 * `running` is left out so that no stored record claims a discovery that ended with the page.
 */
const serializeDiscovery = ({ running: _, ...record }: DiscoveryRecord): DiscoveryRecord => record;

export const saveDiscovery = (records: DiscoveryRecord[]): Change[] =>
  records.map((record) => ({ store: 'discovery', op: 'put', value: serializeDiscovery(record) }));

/** A history that is loading may never arrive: the next start is to find none, and load it. */
export const saveGraph = (entries: GraphData[]): Change[] =>
  entries.map((entry) =>
    entry.isLoading
      ? { store: 'graph', op: 'delete', key: getPath(entry.account) }
      : { store: 'graph', op: 'put', value: entry },
  );

/**
 * A missing draft gives no change at all, so a stored one stays where it is; taking it out needs
 * `removeSendFormDraft`.
 */
export const saveSendFormDraft = (key: string, { send }: WalletState): Change[] => {
  const value = send.drafts[key];
  return value ? [{ store: 'sendFormDrafts', op: 'put', key, value }] : [];
};

export const saveFormDraft = (key: string, { formDrafts }: WalletState): Change[] =>
  formDrafts[key] ? [{ store: 'formDrafts', op: 'put', key, value: formDrafts[key] }] : [];

export const removeSendFormDraft = (key: string): Change[] => [
  { store: 'sendFormDrafts', op: 'delete', key },
];

export const removeFormDraft = (key: string): Change[] => [{ store: 'formDrafts', op: 'delete', key }];

/**
 * The index finds the rows without their transaction ids. `saveAccountTransactions` has to put
 * this deletion before its new rows, or it would take those out again.
 */
export const removeAccountTransactions = (account: AccountIdentity): Change[] => [
  { store: 'txs', op: 'deleteByIndex', index: 'accountKey', key: getPath(account) },
];

/** Replaces whatever rows the account has. */
export const saveAccountTransactions = (account: AccountIdentity, transactions: TransactionMap): Change[] => [
  ...removeAccountTransactions(account),
  ...diffTransactions([], getAccountTransactions(transactions, account)).changes,
];

/**
 * The device and its discovery records stay, as other accounts of the wallet may still need them.
 */
export const removeAccount = (account: AccountIdentity): Change[] => {
  const { send, trade } = getDraftKeys(account);
  return [
    ...trade.flatMap(removeFormDraft),
    ...removeSendFormDraft(send),
    ...removeAccountTransactions(account),
    { store: 'graph', op: 'delete', key: getPath(account) },
    { store: 'accounts', op: 'delete', key: getPath(account) },
  ];
};

/** All that the state knows of a wallet. */
export const rememberDevice = (device: AppDevice, wallet: WalletState): Change[] => {
  // `saveDevice` makes the same check, but it has to be made here too: otherwise accounts and
  // transactions would be stored without a device record they belong to.
  if (!device.features || !device.state) return [];
  const isOwn = ({ deviceState }: { deviceState: string }) => deviceState === device.state;
  const accounts = wallet.accounts.filter(isOwn);
  return [
    ...saveDevice(device),
    ...saveAccounts(accounts),
    ...saveGraph(wallet.graph.data.filter(({ account }) => isOwn(account))),
    ...saveDiscovery(wallet.discovery.filter(isOwn)),
    ...accounts.flatMap((account) => {
      // Drafts are looked up through the accounts found above, so a draft whose account isn't in
      // the state is not saved.
      const { send, trade } = getDraftKeys(account);
      return [
        ...saveAccountTransactions(account, wallet.transactions.transactions),
        ...saveSendFormDraft(send, wallet),
        ...trade.flatMap((key) => saveFormDraft(key, wallet)),
      ];
    }),
  ];
};

/** All that the database holds of a wallet, whatever the state still knows of it. Its trades stay. */
export const forgetDeviceInstance = ({ state: key }: AppDevice): Change[] =>
  key
    ? [
        { store: 'devices', op: 'delete', key },
        { store: 'discovery', op: 'delete', key },
        { store: 'accounts', op: 'deleteByIndex', index: 'deviceState', key },
        { store: 'txs', op: 'deleteByIndex', index: 'deviceState', key },
        { store: 'graph', op: 'deleteByIndex', index: 'deviceState', key },
        { store: 'sendFormDrafts', op: 'deleteByKeySuffix', suffix: `-${key}` },
        { store: 'formDrafts', op: 'deleteByKeySuffix', suffix: `-${key}` },
      ]
    : [];
