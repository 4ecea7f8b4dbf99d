/*
 * Runs the whole app against a real IndexedDB in the browser and checks what a second start finds
 * there. Most tests follow one path: start an app under a random database name, open a wallet,
 * fill it with `use`, then let `restart` settle the writes and start a new app on the same
 * database. The old app's state stays in memory, so the two can be compared. `search` answers the
 * opposite question, which stores still mention a wallet or a secret. Failures are made by spies
 * on the IndexedDB prototypes and by keyrings that refuse or wait.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { updateAccount } from '../actions/account/accountActions.ts';
import { adoptRecentPayments } from '../actions/account/loadFirstPage.ts';
import { disposeAnalytics, initAnalytics } from '../actions/analytics/analyticsActions.ts';
import { forgetDevice, toggleRememberDevice } from '../actions/device/deviceActions.ts';
import { disableMetadata } from '../actions/labeling/metadataActions.ts';
import { dismissNotification } from '../actions/messageSystem/messageSystemActions.ts';
import {
  addButtonRequest,
  setDebugMode,
  setFlag,
  setProcessMode,
  setTheme,
} from '../actions/orvel/orvelActions.ts';
import { saveDraft } from '../actions/send/sendFormActions.ts';
import { sendPayment } from '../actions/send/sendPayment.ts';
import { startWithoutStorage } from '../actions/storage/loadStorage.ts';
import { removeDatabase } from '../actions/storage/removeDatabase.ts';
import { setLocalCurrency } from '../actions/wallet/walletSettingsActions.ts';
import { storageMiddleware } from '../middlewares/storageMiddleware.ts';
import type { Services } from '../services/Services.ts';
import type { AppState } from '../state/AppState.ts';
import { createDeferred } from '../state/createDeferred.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { FiatTicker } from '../state/wallet/FiatState.ts';
import type { SendFormValues } from '../state/wallet/SendState.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { createPage, createStoredApp, type StoredApp } from '../testing/createStoredApp.ts';
import { createAccount, createTransaction } from '../testing/records.ts';
import { removeAfterTest } from '../testing/removeAfterTest.ts';
import { getAccountIdentity } from '../utils/account/accountIdentity.ts';
import { getDiscoveryStatus } from '../utils/discovery/getDiscoveryStatus.ts';
import { findPlace } from './places.ts';
import type { Keyring } from './secrets.ts';

/**
 * The name before the `@` also goes into descriptors and token addresses, and neither name occurs
 * in the other. So a search for `mine` or `other` tells the records of the two wallets apart.
 */
const MINE = 'mine@A:1';
const OTHER = 'other@B:1';

/**
 * Base64 is enough here: a sealed text no longer contains the plain one, so `search` finds only
 * what was left unsealed, and a test can work out the sealed form with `btoa`.
 */
const keyring: Keyring = {
  sealText: async (text) => ({ success: true, payload: btoa(text) }),
  unsealText: async (sealed) => ({ success: true, payload: atob(sealed) }),
};
/**
 * A refusal is a resolved result with `success: false`, not a rejected promise.
 */
const refuse = async () => ({ success: false, error: 'No keyring' }) as const;
const noKeyring: Keyring = { sealText: refuse, unsealText: refuse };

// Many spies sit on shared prototypes such as `IDBObjectStore.prototype`. Left in place, a
// simulated failure would reach into the next test.
afterEach(() => void vi.restoreAllMocks());

/**
 * A random name gives each test a database of its own. Passing a name opens one that already
 * exists, as `restart` does.
 */
const start = async (ring = keyring, name: string = crypto.randomUUID()) => {
  const app = createStoredApp(name, ring);
  removeAfterTest(app.db);
  await app.start();
  return app;
};

/**
 * Settling comes first, since a write still under way would be cut off by closing the connection.
 * The keyring can be another one than before, which is how a locked or missing keyring at the next
 * start is played through.
 */
const restart = async (app: StoredApp, ring = keyring) => {
  await app.settle();
  app.db.db?.close();
  return start(ring, app.db.dbName);
};

/** The stores in whose keys or records a text stands. */
const search = async (app: StoredApp, text: string) => {
  // Without this, a store whose write is still pending would be missing from the result, and a
  // check that nothing is found would pass too early.
  await app.settle();
  const found: string[] = [];
  for (const store of (await app.db.getDB()).objectStoreNames)
    if (JSON.stringify(await app.db.getItemsWithKeys(store)).includes(text)) found.push(store);
  return found;
};

const createToken = () => ({
  type: 'ERC20',
  symbol: 'c',
  name: 'Coin',
  address: '0xc',
  decimals: 6,
  balance: '1',
});

/**
 * It toggles, so a second call makes the wallet no longer remembered. Calling it twice more on a
 * remembered wallet removes it and then saves it as a whole.
 */
const remember = (app: StoredApp, deviceState = MINE) =>
  app.dispatch(toggleRememberDevice(app.findWallet(deviceState)));

/**
 * The timestamp is 1 because a rate with 0 isn't saved.
 */
const updateRate = ({ dispatch }: StoredApp, ticker: FiatTicker) =>
  dispatch({ type: '@rate/update', ticker, payload: { symbol: ticker.symbol, ts: 1, rates: { usd: 2 } } });

/** Gives a wallet one of everything. */
const use = (app: StoredApp, deviceState = MINE): Account => {
  const { dispatch, addPage } = app;
  const metadata = { ...createAccount().metadata, aesKey: 'secret of the account' };
  // The address names the wallet, so the rate of this token can be found by `search` as well.
  const address = `contract of ${deviceState}`;
  // For `mine@A:1` the descriptor becomes `xpub of mine`. Account, graph and trade all carry it.
  const account = createAccount({
    tokens: [{ type: 'ERC20', address, decimals: 0 }],
    deviceState,
    descriptor: `xpub of ${deviceState.split('@')[0]}`,
    metadata,
  });
  const { descriptor, symbol, accountType } = account;
  dispatch({
    type: '@metadata/set-device-metadata',
    payload: {
      deviceState,
      metadata: { status: 'enabled', key: 'secret one', aesKey: 'secret two', fileName: 'f' },
    },
  });
  dispatch({
    type: '@discovery/create',
    payload: {
      deviceState,
      status: DiscoveryStatus.IDLE,
      authConfirm: false,
      index: 0,
      total: 1,
      loaded: 0,
      bundleSize: 0,
      failed: [],
      networks: ['btc'],
    },
  });
  // Discovery has to be completed here: one that is still running comes back as stopped, and the
  // state before and after a restart would differ.
  dispatch({ type: '@discovery/update', payload: { deviceState, status: DiscoveryStatus.COMPLETED } });
  dispatch({ type: '@account/create', payload: account });
  // One page holds 25 transactions, the number that the row counts further down start from.
  addPage(account, 1);
  // The main network is the account's symbol and the address is that of its token. Both must
  // match, or the rate would count as one of a stray token and not be stored.
  updateRate(app, { symbol: 'usdt', mainNetworkSymbol: symbol, tokenAddress: address });
  dispatch({
    type: '@graph/account-graph-success',
    payload: { account: getAccountIdentity(account), data: [], isLoading: false, error: false },
  });
  dispatch({ type: '@send/store-draft', key: account.key, formState: { feePerUnit: '7' } as SendFormValues });
  // The account's key follows the slash, which ties this draft to the account.
  dispatch({
    type: '@formDraft/store-draft',
    key: `coinmarket-buy/${account.key}`,
    formDraft: { fiat: '9' },
  });
  // The descriptor serves as the trade's key, so the trade can still be found by the wallet's name
  // after everything else of the wallet is gone.
  dispatch({
    type: '@coinmarket-common/save_trade',
    key: descriptor,
    tradeType: 'buy',
    date: '2022-01-01',
    data: { paymentId: descriptor },
    account: { descriptor, symbol, accountType, accountIndex: 0 },
  });
  return account;
};

/**
 * The wallet is remembered before it is used, so each record is stored as its action comes in, not
 * in one save at the end.
 */
const startRemembered = async (ring = keyring) => {
  const app = await start(ring);
  app.openWallet(MINE);
  remember(app);
  return { app, account: use(app) };
};

/**
 * The devices are left out on purpose: after a restart they are disconnected and have no path, so
 * tests compare them separately.
 */
const walletOf = ({ getState }: StoredApp) => {
  const { accounts, discovery, transactions, graph, send, formDrafts, coinmarket } = getState().wallet;
  return [
    accounts,
    discovery,
    transactions.transactions,
    graph.data,
    send.drafts,
    formDrafts,
    coinmarket.trades,
  ];
};

// Bad records are planted straight in the database, past the app's own checks, and what the next
// start makes of them is compared.
test('records that a server has spoilt are left out at the start, and everything else is there', async () => {
  const { app, account } = await startRemembered();
  const entry = { time: 1_600_000_000, txs: 1, received: '1', sent: '0', balance: '1' };
  // The second entry's time is a thousand times the first one's, milliseconds where seconds
  // belong. One such entry costs the whole graph, as the empty list at the end shows.
  const graph = {
    account: getAccountIdentity(account),
    data: [entry, { ...entry, time: 1_600_000_000_000 }],
  };
  // The rows must have been written before one of them can be copied.
  await app.settle();
  const [row] = await app.db.getItemsExtended('txs');
  // Each row is a valid one with a single field broken: a block time in milliseconds, an object as
  // nonce, a number as token symbol and a number as address. Their orders start at 100, well
  // behind the real rows.
  const spoilt = [
    { blockTime: 1_600_000_000_000 },
    { ethereumSpecific: { nonce: {} } },
    { tokens: [{ ...createToken(), symbol: 5 }] },
    { targets: [{ n: 0, isAddress: true, addresses: [7] }] },
  ].map((fields, i) => ({ order: 100 + i, tx: { ...row!.tx, txid: `spoilt ${i}`, ...fields } }));
  // The two transfers differ in type and amount. The one that sends an amount of 0 is dropped, and
  // the transaction around it stays with the other.
  const [sent, received] = [
    { ...createToken(), type: 'sent', amount: '0' },
    { ...createToken(), type: 'recv', amount: '5' },
  ];
  // Page one takes the places 0 to 24, so order 25 puts this row directly behind it.
  const faked = { order: 25, tx: { ...row!.tx, txid: 'faked', tokens: [sent, received] } };
  await app.db.addItems('txs', [...spoilt, faked] as never[]);
  await app.db.addItem('graph', { ...graph, isLoading: false, error: false }, undefined, true);
  // A token with an object for a name is left out alone; the account and its good token remain.
  const tokens = [createToken(), { ...createToken(), name: {} }] as typeof account.tokens;
  const mined = { txid: 'a1', vout: 0, amount: '7', blockHeight: 7, address: 'own', path: "m/84'/0'/0'/0/0" };
  const utxo = [{ ...mined, confirmations: 1, coinbase: true }];
  await app.db.addItem('accounts', { ...account, tokens, utxo }, undefined, true);

  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { wallet } = (await restart(app)).getState();
  expect(wallet.accounts).toMatchObject([{ descriptor: account.descriptor, tokens: [createToken()], utxo }]);
  // The four spoilt rows are counted in one warning. The faked one isn't among them, since it is
  // only trimmed.
  expect(warned).toHaveBeenCalledWith(expect.stringMatching(/4 .*"txs"/));
  const transactions = wallet.transactions.transactions[account.key]!;
  // 25 rows of the page and the faked one, with no gaps left by the four that were refused.
  expect(transactions).toHaveLength(26);
  expect(transactions[25]).toMatchObject({ txid: 'faked', tokens: [received] });
  expect(wallet.graph.data).toEqual([]);
});

// The two cases reach the database by different ways. Remembered before, each action writes its
// own records; remembered after, one save has to gather the whole wallet from the state. The
// result must be the same.
test.each(['before', 'after'])('a wallet remembered %s its use is there again, unplugged', async (when) => {
  const app = await start();
  app.openWallet(MINE);
  if (when === 'before') remember(app);
  use(app);
  if (when === 'after') remember(app);

  const next = await restart(app);
  expect(walletOf(next)).toEqual(walletOf(app));
  expect(next.getState().devices).toMatchObject([
    { state: MINE, connected: false, path: '', remember: true, metadata: app.findWallet(MINE).metadata },
  ]);
});

test.each(['before its use', 'after its use', 'by an earlier release'])(
  'a history that was loading is missing at the next start: remembered %s',
  async (when) => {
    const app = await start();
    app.openWallet(MINE);
    if (when !== 'after its use') remember(app);
    const payload = { account: getAccountIdentity(use(app)), data: [], isLoading: true, error: false };
    // This start of loading is never followed by a success, as when the page closes in between.
    app.dispatch({ type: '@graph/account-graph-start', payload });
    if (when === 'after its use') remember(app);
    await app.settle();
    // The loading record is put in directly, after the app's own writes have settled, so that none
    // of them replaces it.
    if (when === 'by an earlier release') await app.db.addItem('graph', payload, undefined, true);
    expect((await restart(app)).getState().wallet.graph.data).toEqual([]);
  },
);

test('settings, rates and choices are kept without any wallet', async () => {
  const app = await start();
  // Two rates go in and one comes out again, so both the put and the delete of a rate are covered.
  for (const symbol of ['btc', 'eth']) updateRate(app, { symbol });
  app.dispatch({ type: '@rate/remove', payload: { symbol: 'eth' } });
  app.dispatch(setTheme('dark'));
  app.dispatch(setFlag('initialRun', false));
  // Both are switched on, but only the debug menu comes back on. `bridgeDevMode` is expected to be
  // off again at the next start.
  app.dispatch(setDebugMode({ showDebugMenu: true, bridgeDevMode: true }));
  app.dispatch(setLocalCurrency('CZK'));
  app.dispatch(dismissNotification('hello', 'banner'));

  const { orvel, wallet, messageSystem } = (await restart(app)).getState();
  expect(orvel).toMatchObject({
    flags: { initialRun: false },
    settings: { theme: { variant: 'dark' }, debug: { showDebugMenu: true, bridgeDevMode: false } },
  });
  expect(wallet.settings.localCurrency).toBe('czk');
  expect(wallet.fiat.coins).toMatchObject([{ symbol: 'btc' }]);
  expect(messageSystem.dismissedMessages.hello?.banner).toBe(true);
});

/** Each copy of a record differs in another one of its values, however deep. */
const varyEach = <Value>(value: Value): Value[] => {
  // Booleans flip, strings grow by a `!` and lists by one item. So `{ a: true, b: 'x' }` gives `{
  // a: false, b: 'x' }` and `{ a: true, b: 'x!' }`. Numbers, null and undefined give no variation,
  // so a setting with such a value isn't exercised.
  if (typeof value === 'boolean') return [!value as Value];
  if (typeof value === 'string') return [`${value}!` as Value];
  if (Array.isArray(value)) return [[...value, 'new'] as Value];
  if (typeof value !== 'object' || !value) return [];
  // Each variation of a nested field becomes a copy of the whole record in which just that field
  // is replaced.
  return Object.entries(value).flatMap(([name, field]) =>
    varyEach(field).map((varied) => ({ ...value, [name]: varied })),
  );
};

// The middleware is called by hand around a state that the test swaps itself. New settings are
// covered without being listed here, as `varyEach` takes them from the loaded state.
test('whatever action changes a setting, it is stored', async () => {
  const { db, getState, dispatch } = await start();
  const loaded = getState();
  let state = loaded;
  // The state changes inside `next`, so the middleware sees the old one before the call and the
  // new one after it. The action's type stays the same for all variations, which shows that the
  // state decides what is stored, not the action.
  const act = (next: AppState) =>
    storage(() => {
      state = next;
    })({ type: '@orvel/ready' });
  const storage = storageMiddleware({ getState: () => state, dispatch }, { db } as Services);

  const { orvel, wallet } = loaded;
  // Each variation starts from the loaded state. From one step to the next the previous field goes
  // back and another one changes, and the stored record has to match both times.
  for (const stored of varyEach({ settings: orvel.settings, flags: orvel.flags })) {
    act({ ...loaded, orvel: { ...orvel, ...stored } });
    expect(await db.getItemByPK('orvelSettings', 'orvel')).toEqual(stored);
  }
  for (const settings of varyEach(wallet.settings)) {
    act({ ...loaded, wallet: { ...wallet, settings } });
    expect(await db.getItemByPK('walletSettings', 'wallet')).toEqual(settings);
  }
});

test('the choice about usage data is stored with the instance, never with the session', async () => {
  const app = await start();
  app.dispatch(initAnalytics({ instanceId: 'me' }));
  app.dispatch(disposeAnalytics());
  await app.settle();
  // The comparison is of the whole record, so a session field with a value would make it fail.
  expect(await app.db.getItemByPK('analytics', 'orvel')).toEqual({
    instanceId: 'me',
    enabled: false,
    confirmed: true,
  });
});

test('what was under way when the page ended is over at the next start', async () => {
  const { app } = await startRemembered();
  // Discovery, a signing process and a button request are all left open when the page ends. The
  // count of loaded accounts survives, while the status turns to stopped and the other two are
  // gone.
  app.dispatch({ type: '@discovery/start', payload: { deviceState: MINE, status: DiscoveryStatus.RUNNING } });
  app.dispatch({ type: '@discovery/update', payload: { deviceState: MINE, loaded: 1 } });
  app.dispatch(setProcessMode(app.findWallet(MINE), 'sign-tx'));
  app.dispatch(addButtonRequest(app.findWallet(MINE), { code: 'ButtonRequest_SignTx' }));

  const next = await restart(app);
  expect(next.getState().wallet.discovery).toMatchObject([{ loaded: 1, status: DiscoveryStatus.STOPPED }]);
  expect(next.findWallet(MINE).processMode).toBeUndefined();
  expect(next.findWallet(MINE).buttonRequests).toEqual([]);
});

test.each([true, false])('a seed check goes on at the next start, unless it had ended: %s', async (isCut) => {
  const { app } = await startRemembered();
  app.dispatch(addButtonRequest(app.findWallet(MINE), { code: 'ButtonRequest_MnemonicInput' }));
  // A call without a request ends the seed check. Without it, the open request for a word is what
  // makes the next start set `recovery_mode`.
  if (!isCut) app.dispatch(addButtonRequest(app.findWallet(MINE)));
  const next = await restart(app);
  expect(!!next.findWallet(MINE).features?.recovery_mode).toBe(isCut);
});

test('a page keeps its place behind pages that are not loaded; pending payments are left out', async () => {
  const { app, account } = await startRemembered();
  // Pages 2 to 4 are never loaded. With 25 a page, page 5 begins at index 100, and it must come
  // back there instead of moving up behind page 1.
  app.addPage(account, 5);
  // A block height of 0 makes it pending. It would stand before page 1, so the first 25 entries
  // show that it wasn't restored.
  const pending = createTransaction({ ...getAccountIdentity(account), txid: 'new', blockHeight: 0 });
  app.dispatch({ type: '@transaction/add', account, transactions: [pending] });

  const list = (await restart(app)).getState().wallet.transactions.transactions[account.key]!;
  expect(list.slice(0, 25)).toEqual(createPage(account, 1));
  // The gap may consist of holes or of undefined entries; filtering treats both alike.
  expect(list.slice(25, 100).filter(Boolean)).toEqual([]);
  expect(list.slice(100)).toEqual(createPage(account, 5));
});

test('a new page writes its own rows only, and every change of the list reaches the rows', async () => {
  const { app, account } = await startRemembered();
  await app.settle();
  // The spy has no implementation of its own, so the writes still go through and are merely
  // counted.
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  // `contexts` holds the `this` of each call, which is the object store written to. That is how
  // rows of `txs` are told from puts into other stores.
  const countRows = () =>
    put.mock.contexts.filter((store) => (store as IDBObjectStore).name === 'txs').length;
  app.addPage(account, 2);
  await app.settle();
  expect(countRows()).toBe(25);

  const [first, second, third] = createPage(account, 1);
  // The new transaction goes in front and shifts the 50 others in the list, yet it may cost one
  // put only: the count goes from 25 to 26.
  app.dispatch({ type: '@transaction/add', account, transactions: [{ ...first!, txid: 'newest' }] });
  await app.settle();
  expect(countRows()).toBe(26);
  // Removal, replacement and a new fiat rate each change the list in their own way. All three must
  // have reached the rows when the restarted app is compared.
  app.dispatch({ type: '@transaction/remove', account, txs: [second!] });
  app.dispatch({
    type: '@transaction/replace',
    key: account.key,
    txid: third!.txid,
    tx: { ...third!, type: 'failed' },
  });
  app.dispatch({
    type: '@rate/tx-fiat-rate-update',
    payload: [{ account, txid: first!.txid, ts: 1, updateObject: { rates: { usd: 3 } } }],
  });
  const next = await restart(app);
  expect(walletOf(next)).toEqual(walletOf(app));
  // 25 and 25 from the two pages, one added and one removed, make 50. A row left behind by the
  // removal would show here even if the state looked right.
  expect(await next.db.getItemsExtended('txs')).toHaveLength(50);

  next.dispatch({ type: '@transaction/reset', account });
  expect(await search(next, account.descriptor)).not.toContain('txs');
});

test('a write that fails is logged and changes nothing, and the next one makes up for it', async () => {
  const { app, account } = await startRemembered();
  await app.settle();
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  // The put throws at once, as a browser may do when it refuses a write.
  const broken = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Refused', 'UnknownError');
  });
  app.dispatch({ type: '@transaction/remove', account, txs: createPage(account, 1).slice(0, 1) });
  await expect.poll(() => logged).toHaveBeenCalled();
  // The failed write must leave no part behind, so the row that was to be removed is still
  // counted.
  expect(await app.db.getItemsExtended('txs')).toHaveLength(25);

  broken.mockRestore();
  // Adding a page is unrelated to the removal that failed. The comparison holds only if this next
  // write also catches up on that removal.
  app.addPage(account, 3);
  expect(walletOf(await restart(app))).toEqual(walletOf(app));
});

/**
 * The report has another label, no id and a changed `needs_backup`. None of these may replace what
 * is stored of the wallet in its normal mode.
 */
const goIntoBootloader = (app: StoredApp) => {
  const { features, ...device } = app.findWallet(MINE);
  const report = { mode: 'bootloader', features: { ...features!, needs_backup: null }, id: null } as const;
  app.dispatch({ type: 'device-changed', payload: { ...device, ...report, label: 'My Brenik' } });
};

const fillDisk = () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only puts fail; deletions go on working. The spy is returned so that the caller can make room
  // again with `mockRestore`.
  return vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
};

/**
 * Closed notifications stay in the list, so they have to be filtered out.
 */
const findWarnings = ({ getState }: StoredApp) =>
  getState().notifications.filter(({ type, closed }) => type === 'not-stored' && !closed);

test.each([
  ['all that was missed is stored', () => {}],
  ['that is stored of a wallet in its bootloader, too', goIntoBootloader],
])('with a full disk the user is told until %s', async (_, meanwhile) => {
  const app = await start();
  app.openWallet(MINE);
  use(app);
  await app.settle();
  // The disk is full before the wallet is remembered, so nothing of it has been stored yet and all
  // of it has to be made up for later.
  const full = fillDisk();
  remember(app);
  app.dispatch(setLocalCurrency('eur'));
  await expect.poll(() => findWarnings(app)).toHaveLength(1);
  await app.settle();
  // Two writes have failed, the wallet's and the currency's, but there is still one warning.
  expect(findWarnings(app)).toHaveLength(1);

  // In the second case the device changes mode while its wallet is still unsaved. The save that
  // follows must nevertheless store it with the mode `normal`.
  meanwhile(app);
  full.mockRestore();
  // The next write that succeeds brings the missed ones with it, and only then does the warning
  // go.
  app.dispatch(setTheme('dark'));
  await expect.poll(() => findWarnings(app)).toHaveLength(0);
  const next = await restart(app);
  expect(walletOf(next)).toEqual(walletOf(app));
  expect(next.getState().devices).toMatchObject([{ state: MINE, mode: 'normal' }]);
  expect(next.getState().wallet.settings.localCurrency).toBe('eur');
});

test('with a full disk the user is told no longer once the wallet that was missed is to be forgotten', async () => {
  const app = await start();
  app.openWallet(MINE);
  const full = fillDisk();
  remember(app);
  await expect.poll(() => findWarnings(app)).toHaveLength(1);
  // The second toggle takes the wish back. Nothing is missing any more, so the next successful
  // write has to close the warning.
  remember(app);
  full.mockRestore();
  app.dispatch(setTheme('dark'));
  await expect.poll(() => findWarnings(app)).toHaveLength(0);
});

test('a removal that fails is told, and given up when the wallet is remembered again', async () => {
  const { app } = await startRemembered();
  await app.settle();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const broken = vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
  // The toggle asks for the removal here, and every delete on an object store throws.
  remember(app);
  await expect.poll(() => app.toasts.map(({ entry }) => entry.type)).toContain('wallet-not-removed');

  broken.mockRestore();
  // Remembering again has to cancel the failed removal. If it were still made later, the next
  // start would find no device.
  remember(app);
  expect((await restart(app)).getState().devices).toMatchObject([{ state: MINE }]);
});

// `authConfirm` itself survives the restart. What must not survive is a status that waits for it
// while no device is connected, hence the undefined result.
test('a passphrase that the last run left unconfirmed is asked for with the device, not waited for', async () => {
  const { app } = await startRemembered();
  app.dispatch({ type: '@discovery/update', payload: { deviceState: MINE, authConfirm: true } });
  const { getState, findWallet } = await restart(app);
  expect(getDiscoveryStatus(findWallet(MINE), getState().wallet.discovery[0])).toBeUndefined();
  expect(getState().wallet.discovery).toMatchObject([{ authConfirm: true, status: DiscoveryStatus.STOPPED }]);
});

test('a database that cannot be read holds the start until the user goes on without it', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(IDBFactory.prototype, 'open').mockImplementation(() => {
    throw new DOMException('Refused', 'SecurityError');
  });
  const { dispatch, getState } = await start();
  const isLoaded = () => getState().log.entries.some(({ action }) => action.type === '@storage/loaded');
  expect([getState().orvel.dbError, isLoaded()]).toEqual(['unreadable', false]);
  expect(logged).toHaveBeenCalled();
  // Going on clears the error and counts as loaded, but `storageLoaded` stays false, so the app
  // can still tell that nothing was read.
  await dispatch(startWithoutStorage());
  expect([getState().orvel.dbError, isLoaded()]).toEqual([undefined, true]);
  expect(getState().orvel).toMatchObject({ loading: true, storageLoaded: false });
});

/**
 * Each secret planted in these tests contains the word `secret`, so one search covers the drive's
 * token, the device's keys and the account's key.
 */
const PROVIDER = { type: 'dropbox', isCloud: true, token: 'secret of the drive' } as const;

test('labeling secrets are stored only sealed', async () => {
  const { app, account } = await startRemembered();
  app.dispatch({ type: '@metadata/set-provider', payload: PROVIDER });
  expect(await search(app, 'secret')).toEqual([]);
  expect((await restart(app)).getState().metadata.provider).toEqual(PROVIDER);

  // The counter-check: an account put in with its key unsealed is found, so the empty result above
  // isn't due to a search that finds nothing.
  const planted = await start();
  await planted.db.addItem('accounts', account);
  expect(await search(planted, 'secret')).toEqual(['accounts']);
});

// The first keyring serves the run that writes, the second the one that reads. So the secrets are
// lost either because they were never sealed or because they can't be opened.
test.each([
  ['sealed', noKeyring, keyring],
  ['unsealed', keyring, noKeyring],
])('secrets that cannot be %s are dropped, and nothing else', async (_, first, second) => {
  const { app } = await startRemembered(first);
  app.dispatch({ type: '@metadata/enable' });
  app.dispatch({ type: '@metadata/set-provider', payload: PROVIDER });
  // Even when sealing is refused, no plain text may be written in its place.
  expect(await search(app, 'secret')).toEqual([]);

  const { devices, wallet, metadata } = (await restart(app, second)).getState();
  expect(devices[0]?.metadata).toEqual({ status: 'disabled' });
  expect(wallet.accounts[0]?.metadata.aesKey).toBe('');
  // The provider is missing as a whole, while the choice that labeling is enabled stays.
  expect(metadata).toEqual({ enabled: true, initiating: false });
});

// Under the same refusing keyring the cloud provider of the test before is dropped. A provider
// with `isCloud: false` must come back.
test('the local label folder is remembered without a keyring', async () => {
  const app = await start(noKeyring);
  const payload = { type: 'fileSystem', isCloud: false, token: '' } as const;
  app.dispatch({ type: '@metadata/set-provider', payload });
  expect((await restart(app, noKeyring)).getState().metadata.provider).toEqual(payload);
});

test.each([
  ['forgotten', forgetDevice],
  ['no longer remembered', toggleRememberDevice],
])('of a wallet that is %s only the trades stay', async (_, forget) => {
  const { app } = await startRemembered();
  app.openWallet(OTHER);
  remember(app, OTHER);
  use(app, OTHER);
  // Nine stores mention the wallet once it has been used. The same list is later expected for the
  // other wallet, which shows that the removal took nothing of it along.
  const everywhere = await search(app, 'mine');
  expect(everywhere).toHaveLength(9);

  app.dispatch(forget(app.findWallet(MINE)));
  expect(await search(app, 'mine')).toEqual(['coinmarketTrades']);
  expect(await search(app, 'other')).toEqual(everywhere);
});

test('the session of a remembered wallet is not stored', async () => {
  const { app } = await startRemembered();
  const device = app.findWallet(MINE);
  const features = { ...device.features!, session_id: 'open session', label: 'New label' };
  app.dispatch({ type: 'device-changed', payload: { ...device, features } });
  // Toggling twice removes the wallet and saves it anew from the state, so the new features surely
  // pass through the save.
  remember(app);
  remember(app);
  // Finding the new label proves that these features were written; without it, the missing session
  // would prove little.
  expect(await search(app, 'New label')).toEqual(['devices']);
  expect(await search(app, 'open session')).toEqual([]);
});

test('a wallet is stored as it was before its device went into its bootloader', async () => {
  const { app } = await startRemembered();
  const { label, features, mode } = app.findWallet(MINE);
  goIntoBootloader(app);
  // The wallet is removed and saved again while the device is in its bootloader, when its current
  // label, mode and features are the wrong ones to store.
  remember(app);
  remember(app);
  const [stored] = (await restart(app)).getState().devices;
  expect([stored!.label, stored!.mode, stored!.features]).toEqual([
    label,
    mode,
    { ...features, session_id: null },
  ]);
});

test('a wallet that is not remembered leaves only its trades, even while a remembered one is selected', async () => {
  const { app } = await startRemembered();
  app.openWallet(OTHER);
  // The other wallet was never remembered, so of all that `use` dispatches only its trade may be
  // written.
  use(app, OTHER);
  expect(await search(app, 'other')).toEqual(['coinmarketTrades']);
});

test('what changes while the database moves to new files is there afterwards', async () => {
  const { app, account } = await startRemembered();
  app.openWallet(OTHER);
  remember(app, OTHER);
  use(app, OTHER);
  await app.settle();
  // The move isn't awaited here, so that the changes below come in while it is running.
  const moved = app.db.renewFiles();
  for (let page = 2; page <= 20; page++) {
    app.addPage(account, page);
    // Deletions are mixed in at two points, because rows that were copied already must disappear
    // from the new files too. Page 3 was added seven rounds before its removal.
    if (page === 5) app.dispatch(forgetDevice(app.findWallet(OTHER)));
    if (page === 10) app.dispatch({ type: '@transaction/remove', account, txs: createPage(account, 3) });
    // Waiting for a read in each round lets the move advance between the changes. Without a pause,
    // all of them would be dispatched before it got any further.
    await app.db.getItemByPK('walletSettings', 'wallet');
  }
  await moved;
  app.dispatch(setTheme('dark'));

  const next = await restart(app);
  const { wallet, orvel } = next.getState();
  expect(wallet.transactions.transactions).toEqual(app.getState().wallet.transactions.transactions);
  expect(orvel.settings.theme.variant).toBe('dark');
  expect(await search(next, 'other')).toEqual(['coinmarketTrades']);
});

test('the rates of unknown tokens, which earlier releases have stored, stay out of the new files', async () => {
  const { app } = await startRemembered();
  const rate = { symbol: 'dai', mainNetworkSymbol: 'eth', tokenAddress: 'contract of nobody' };
  // The key has the form that `getRateKey` gives, but no account holds this token. The record is
  // added directly, since the app wouldn't store it.
  await app.db.addItem('fiatRates', rate as never, 'dai-contract of nobody');
  await app.db.addItem('analytics', {}, 'remains');
  // The puts of the next start are recorded, so the test sees what is copied and not only what
  // remains.
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  await search(await restart(app), 'nobody');
  const written = JSON.stringify(put.mock.calls);
  // The rate of the wallet's own token must have been written; otherwise the check below would
  // also pass if nothing had been copied.
  expect(written).toContain('contract of mine');
  expect(written).not.toContain('contract of nobody');
});

// Each row names a step of the move and the method that is made to fail for it. Wherever the move
// breaks off, the app must go on with a database that the next start will read.
test.each([
  ['the copying', IDBObjectStore.prototype, 'put'],
  ['the opening of the copy', IDBFactory.prototype, 'open'],
  ['the last write', IDBObjectStore.prototype, 'get'],
  ['the deletion of the old files', IDBFactory.prototype, 'deleteDatabase'],
] as const)(
  'what is written after a move that failed at %s is there at the next start',
  async (_, type, method) => {
    const { app, account } = await startRemembered();
    await app.settle();
    // Taken before the spy is set, since afterwards the same lookup would give the spy.
    const original = Reflect.get(type, method);
    // A plain `function` is needed, as the original must be called on the factory that it belongs
    // to and an arrow has no `this` of its own.
    vi.spyOn(type as IDBFactory, method as 'open').mockImplementation(function (this: IDBFactory, ...args) {
      // Opening with version 1 is let through, and an open with any other version argument fails.
      if (method === 'open' && args[1] === 1) return original.apply(this, args);
      throw new DOMException('The disk is full', 'QuotaExceededError');
    });
    // The failure has to reach the caller and not be swallowed by the move.
    await expect(app.db.renewFiles()).rejects.toThrow('The disk is full');
    vi.restoreAllMocks();
    app.addPage(account, 2);
    expect(walletOf(await restart(app))).toEqual(walletOf(app));
  },
);

test('a removed account takes its transactions, graph and drafts along', async () => {
  const { app, account } = await startRemembered();
  app.dispatch({ type: '@account/remove', payload: [account] });
  // The account is already gone, and a late change to it must not write it back.
  app.dispatch({ type: '@account/change-visibility', payload: account });
  expect(await search(app, account.descriptor)).toEqual(['coinmarketTrades']);
});

test('a wallet that is forgotten while its save waits for the keyring stays gone', async () => {
  const unlocked = createDeferred<void>();
  const { app } = await startRemembered({
    ...keyring,
    // Sealing hangs until the test lets go, which holds up the part of the save that needs the
    // keyring.
    sealText: (text) => unlocked.promise.then(() => keyring.sealText(text)),
  });
  app.dispatch(forgetDevice(app.findWallet(MINE)));
  // A whole transaction later, a write that could overtake would have done so.
  await (await app.db.getDB()).count('devices');
  // Only now can the sealed secrets arrive, after the removal. They must not bring back the
  // records they belong to.
  unlocked.resolve();
  expect(await search(app, 'mine')).toEqual(['coinmarketTrades']);
});

test('nothing waits for the password of the keyring, and the secrets follow', async () => {
  const unlocked = createDeferred<void>();
  const { app, account } = await startRemembered({
    ...keyring,
    sealText: (text) => unlocked.promise.then(() => keyring.sealText(text)),
  });
  // The store's key consists of descriptor, symbol and device state, in this order.
  const read = () =>
    app.db.getItemByPK('accounts', [account.descriptor, account.symbol, account.deviceState]);
  // The account is stored at once with its key left blank. The sealed key replaces the blank as
  // soon as the keyring answers.
  expect((await read())?.metadata.aesKey).toBe('');
  unlocked.resolve();
  await expect.poll(async () => (await read())?.metadata.aesKey).toBe(btoa(account.metadata.aesKey));
});

test('who waits for the writes before closing the page also waits for the secrets', async () => {
  const unlocked = createDeferred<void>();
  const { app } = await startRemembered({
    ...keyring,
    sealText: (text) => unlocked.promise.then(() => keyring.sealText(text)),
  });
  // Settling ends although the keyring still waits, so the spy set next sees only the writes that
  // come afterwards.
  await app.settle();
  const write = vi.spyOn(app.db, 'write');
  // An exclusive lock is granted once its holder has let go. The callback then looks at whether
  // the first write has settled: `fulfilled` means that the lock was held until the secrets were
  // stored.
  const closing = navigator.locks.request('unsaved-changes', () => write.mock.settledResults[0]?.type);
  unlocked.resolve();
  expect(await closing).toBe('fulfilled');
});

test('what a locked keyring has kept from this run is still there for the next one', async () => {
  const { app, account } = await startRemembered();
  app.dispatch({ type: '@metadata/set-provider', payload: PROVIDER });
  // Sealing still works here and only unsealing fails, so new secrets can be stored while the old
  // ones stay unreadable.
  const locked = await restart(app, { ...keyring, unsealText: refuse });
  expect(locked.getState().metadata.provider).toBeUndefined();
  // Unlocked for another wallet.
  locked.openWallet(OTHER);
  remember(locked, OTHER);
  use(locked, OTHER);
  // Whatever is written anew.
  locked.dispatch(updateAccount({ ...locked.getState().wallet.accounts[0]!, balance: '7' }));
  const { metadata: unknown } = locked.findWallet(MINE);
  locked.dispatch({
    type: '@metadata/set-device-metadata',
    payload: { deviceState: MINE, metadata: unknown },
  });
  // Enabling labeling writes the `metadata` record while the provider is unknown to this run, and
  // the sealed provider must survive that.
  locked.dispatch({ type: '@metadata/enable' });

  // The default keyring can unseal again, so the secrets of both runs should appear side by side.
  const { devices, metadata, wallet } = (await restart(locked)).getState();
  expect(metadata.provider).toEqual(PROVIDER);
  expect(devices.map((device) => device.metadata.status)).toEqual(['enabled', 'enabled']);
  expect(wallet.accounts.find(({ key }) => key === account.key)?.metadata).toEqual(account.metadata);
});

test('a wallet that is forgotten while the keyring is locked has no keys when it is remembered again', async () => {
  const { app, account } = await startRemembered();
  const locked = await restart(app, { ...keyring, unsealText: refuse });
  // Forgetting must also discard the sealed secrets that were set aside as unreadable. Otherwise
  // they would return with the next save of the same wallet.
  locked.dispatch(forgetDevice(locked.findWallet(MINE)));
  locked.openWallet(MINE);
  // The account comes with fresh metadata, so a key found at the end could only stem from the
  // earlier run.
  locked.dispatch({ type: '@account/create', payload: { ...account, metadata: createAccount().metadata } });
  remember(locked);
  const { devices, wallet } = (await restart(locked)).getState();
  expect(devices[0]?.metadata).toEqual({ status: 'disabled' });
  expect(wallet.accounts[0]?.metadata.aesKey).toBe('');
});

test.each([
  ['the keyring is locked', (app: StoredApp) => restart(app, { ...keyring, unsealText: refuse })],
  [
    'the device is in its bootloader',
    (app: StoredApp) => {
      goIntoBootloader(app);
      return app;
    },
  ],
])('labeling that is switched off while %s leaves no keys', async (_, prepare) => {
  const { app } = await startRemembered();
  // The sealed key must be in the database first, or there would be nothing for the switch to
  // remove.
  await expect.poll(() => search(app, btoa('secret one'))).toEqual(['devices']);
  const next = await prepare(app);
  // In both cases the state isn't what is stored: the keys are unknown or the device reports
  // another mode. Switching off must reach the stored copy all the same.
  next.dispatch(disableMetadata());
  const { devices, wallet } = (await restart(next)).getState();
  expect(devices[0]?.metadata).toEqual({ status: 'disabled' });
  expect(wallet.accounts[0]?.metadata.aesKey).toBe('');
});

test('a removal that an earlier release has noted is made', async () => {
  const { app } = await startRemembered();
  await app.settle();
  const changes = ['accounts', 'txs', 'graph'].map((store) => ({
    store,
    op: 'deleteByIndex',
    index: 'deviceState',
    key: MINE,
  }));
  const removal = [{ store: 'devices', op: 'delete', key: MINE }, ...changes];
  // A removal is noted in `localStorage` under the database's name, as a list of changes in JSON.
  // The next start is expected to carry it out.
  localStorage.setItem(`${app.db.dbName}/removal/${crypto.randomUUID()}`, JSON.stringify(removal));
  const { devices, wallet } = (await restart(app)).getState();
  expect([devices, wallet.accounts]).toEqual([[], []]);
});

test.each([forgetDevice, toggleRememberDevice])(
  'a wallet stays gone though the page ends before its removal is made (%#)',
  async (forget) => {
    const { app } = await startRemembered();
    await app.settle();
    // A write that waits for a promise which never settles holds up the writes behind it. To the
    // removal that looks like a page that ends too early.
    void app.db.write(new Promise(() => {}));
    app.dispatch(forget(app.findWallet(MINE)));
    app.openWallet(OTHER);
    app.dispatch(forgetDevice(app.findWallet(OTHER)));
    // The other wallet was never remembered, so forgetting it has nothing to remove and may leave
    // no note with its name.
    expect(JSON.stringify(localStorage)).not.toContain(OTHER);

    // `restart` would wait for the writes to settle, which they never do here, so a second app is
    // started beside the first.
    const next = await start(keyring, app.db.dbName);
    expect(next.getState().devices).toEqual([]);
    expect(await search(next, 'mine')).toEqual(['coinmarketTrades']);
    // Once the removal is made its note has to go, or it would be carried out again on a wallet
    // remembered later.
    expect(JSON.stringify(localStorage)).not.toContain(`${app.db.dbName}/removal`);
  },
);

const isStored = async ({ db: { dbName } }: StoredApp) => {
  // The database may live in another place than the default one, so its factory is asked for.
  // Listing the names doesn't create a database, as opening one would.
  const { factory } = await findPlace(dbName);
  return (await factory.databases()).some(({ name }) => name === dbName);
};

test('clearing the storage forgets the wallets, and no late write brings the database back', async () => {
  const { app } = await startRemembered();
  await app.dispatch(removeDatabase());
  app.dispatch(setTheme('dark'));
  // An empty write waits for its turn behind the theme's, so by then a late write would have
  // brought the database back.
  await app.db.write([]);
  expect(app.findWallet(MINE)).toBeUndefined();
  expect(app.toasts.map(({ entry }) => entry.type)).toContain('clear-storage');
  expect(await isStored(app)).toBe(false);
  // Another app can start under the same name afterwards, without an error.
  expect((await start(keyring, app.db.dbName)).getState().orvel.dbError).toBeUndefined();
});

test('a storage that could not be cleared says so, and can be cleared at the next try', async () => {
  const app = createStoredApp(crypto.randomUUID());
  removeAfterTest(app.db);
  await app.start();
  // Only the first deletion fails, so the second try below meets the real method.
  vi.spyOn(IDBFactory.prototype, 'deleteDatabase').mockImplementationOnce(() => {
    throw new DOMException('Internal error', 'UnknownError');
  });
  expect(await app.dispatch(removeDatabase())).toBe(false);
  expect(app.toasts.at(-1)?.entry.type).toBe('error');
  expect(await isStored(app)).toBe(true);
  expect(await app.dispatch(removeDatabase())).toBe(true);
  expect(await isStored(app)).toBe(false);
});

/** Pays 1000 of 2000 from the one output that `PAYER` has. */
const PAYMENT = `0100000001${'aa'.repeat(32)}0000000000ffffffff01e803000000000000160014${'11'.repeat(20)}00000000`;
/**
 * The one output has the transaction id that `PAYMENT` spends. The available balance is larger
 * than the output, so the end of the test can tell what was taken off.
 */
const PAYER = {
  availableBalance: '5000',
  utxo: [
    {
      txid: 'aa'.repeat(32),
      vout: 0,
      amount: '2000',
      address: 'a',
      path: 'm',
      blockHeight: 1,
      confirmations: 1,
    },
  ],
  addresses: {
    change: [],
    unused: [],
    used: [{ address: 'a', path: 'm', transfers: 1, balance: '2000', sent: '0', received: '2000' }],
  },
};

test('a payment is stored with the end of its draft before it leaves, and only of a remembered wallet', async () => {
  const { app } = await startRemembered();
  app.openWallet(OTHER);
  const form = { outputs: [], feePerUnit: '7' } as unknown as SendFormValues;
  // The account must be in the state with its output, and the draft saved, before the payment is
  // sent: the test is about both being replaced in one step.
  const send = (deviceState: string) => {
    const account = {
      ...app.getState().wallet.accounts.find((known) => known.deviceState === deviceState)!,
      ...PAYER,
    };
    app.dispatch(updateAccount(account));
    app.dispatch(saveDraft(account.key, form));
    return app.dispatch(sendPayment(PAYMENT, account, { sender: account, form }));
  };
  use(app, OTHER);
  // The unremembered wallet goes first, so a payment found in the database at this point could
  // only be its own.
  await send(OTHER);
  expect(await search(app, PAYMENT)).toEqual([]);

  const written = vi.spyOn(app.db, 'write');
  expect(await send(MINE)).toMatchObject({ success: true, isOpen: true });
  // `write` takes either a list of changes or a promise of one, and `Promise.all` accepts both.
  const stored = await Promise.all(written.mock.calls.map(([changes]) => changes));
  const first = stored.find((changes) => JSON.stringify(changes).includes(PAYMENT))!;
  // Both changes sit in the same write, so the payment can't be stored while its draft lives on,
  // nor the draft vanish without the payment.
  expect(first.map(({ store, op }) => [store, op])).toEqual([
    ['accounts', 'put'],
    ['sendFormDrafts', 'delete'],
  ]);

  const next = await restart(app);
  const { accounts, send: sent } = next.getState().wallet;
  // The draft is gone from the drafts but kept with the payment, which is stored along with its
  // hex.
  expect([accounts[0]!.recent, sent.drafts]).toMatchObject([[{ hex: PAYMENT, draft: form }], {}]);
  next.dispatch(adoptRecentPayments(accounts[0]!));
  // 5000 less the whole spent output of 2000, not just the 1000 that are paid, leaves 3000.
  expect(next.getState().wallet.accounts[0]!.availableBalance).toBe('3000');
});
