/*
 * Drives the search for a wallet's accounts and checks what it leaves in the store. A typical case
 * starts a wallet with chosen coins, opens it so that a pass begins, disturbs the pass or the
 * settings, then waits for the record's status and compares the accounts. The waits matter, since
 * passes also begin without a call from here, as when a device is plugged in again. Many cases end
 * by checking that no lock is left, because a pass holds the device while it runs.
 */
import { expect, onTestFinished, test } from 'vitest';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { LOCK_DEVICE } from '../../tables/LOCKS.ts';
import { COIN_NETWORKS, NETWORKS } from '../../tables/NETWORKS.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createDevice } from '../../testing/records.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';
import { getDiscoveryPercent } from '../../utils/discovery/getDiscoveryStatus.ts';
import { forgetDevice } from '../device/deviceActions.ts';
import { onPassphraseSubmit, openModal } from '../modal/modalActions.ts';
import { goto } from '../router/goto.ts';
import { changeNetworks } from '../wallet/walletSettingsActions.ts';
import { changeAccountVisibility } from './accountActions.ts';
import { createDiscovery } from './discoveryActions.ts';
import { restartDiscovery, runDiscovery } from './runDiscovery.ts';

const { COMPLETED, STOPPED } = DiscoveryStatus;

const start = async (options?: Parameters<typeof startWallet>[0]) => {
  const wallet = await startWallet(options);
  onTestFinished(wallet.stop);
  return wallet;
};

const record = ({ getState }: StartedWallet) => getDiscoveryForDevice(getState())!;
/**
 * The record can be missing during the wait, after an unplugging or while a forgotten wallet is
 * found anew, so that counts as not yet ended.
 */
const ended = (wallet: StartedWallet, status: DiscoveryStatus = COMPLETED) =>
  wallet.until((state) => getDiscoveryForDevice(state)?.status === status);
const names = ({ getState }: StartedWallet) =>
  getState()
    .wallet.accounts.map(({ symbol, accountType, index }) => `${symbol} ${accountType} ${index}`)
    .sort();
const errors = ({ toasts }: StartedWallet) => toasts.map(({ entry }) => entry);
const locks = ({ getState }: StartedWallet) => getState().orvel.locks;

/** Opens the wallet, and leaves its first pass waiting for a server that says nothing. */
const stall = async (wallet: StartedWallet) => {
  // The fault has to be in place before the wallet opens, since opening it starts the pass. Only
  // eth is silent; other coins still answer.
  await wallet.world.chain.control('eth', 'fault', { fault: 'silence', method: 'getAccountInfo' });
  await wallet.dispatch(goto('wallet-index'));
  await wallet.until(({ wallet: { blockchain } }) => blockchain.eth!.connected);
  expect(locks(wallet)).toContain(LOCK_DEVICE);
};

test('all networks are searched, with a progress that only grows and ends at 100', async () => {
  const wallet = await start({ scene: 'usual', networks: COIN_NETWORKS.map(({ symbol }) => symbol) });
  const progress: number[] = [];
  wallet.subscribe(() => progress.push(getDiscoveryPercent(record(wallet))));
  await wallet.discover();

  // Equal neighbours pass: 40, 40, 60 is in order, while 40, 30, 60 would be sorted to 30, 40, 60
  // and fail.
  expect(progress).toEqual(progress.toSorted((a, b) => a - b));
  expect(progress.at(-1)).toBe(100);
  expect(record(wallet).failed).toEqual([]);
  const { accounts, selectedAccount } = wallet.getState().wallet;
  // A search ends at an empty account that stays hidden. An empty normal account with index 0 is
  // shown, so there the hidden one is index 1; either way each entry of NETWORKS adds one.
  expect(accounts.filter(({ empty, visible }) => empty && !visible)).toHaveLength(NETWORKS.length);
  // The second bitcoin account comes last because it is only looked for once the first has proved
  // to be used. XRP's figure is the whole balance, reserve included; the other coins show what is
  // available.
  expect(
    accounts.filter(({ empty }) => !empty).map(({ path, formattedBalance }) => [path, formattedBalance]),
  ).toEqual([
    ["m/84'/0'/0'", '0.11521364'],
    ["m/49'/0'/0'", '0.0197756'],
    ["m/44'/60'/0'/0/0", '2.32795884'],
    ["m/44'/144'/0'/0/0", '1865.24998'],
    ["m/84'/1'/0'", '1.542'],
    ["m/84'/0'/1'", '0.24549039'],
  ]);
  expect(selectedAccount).toMatchObject({
    status: 'loaded',
    account: { path: "m/84'/0'/0'" },
    mode: undefined,
  });
  expect(wallet.transactions('btc')[0]).toMatchObject({ type: 'recv', amount: '0.0042', blockHeight: -1 });
  expect(wallet.transactions('eth').flatMap(({ tokens }) => tokens)[0]).toMatchObject({ amount: '275.5' });
  const days = (Date.now() / 1000 - wallet.transactions('xrp')[0]!.blockTime!) / 86_400;
  // A precision of -1 allows a difference below 10 / 2 = 5, so anything between 9.2 and 19.2 days
  // passes.
  expect(days).toBeCloseTo(14.2, -1);
  expect(locks(wallet)).toEqual([]);
});

test('showing the last account finds the next, and coins come and go with the settings', async () => {
  const wallet = await start({ networks: ['doge'] });
  await wallet.discover();
  expect(names(wallet)).toEqual(['doge normal 0', 'doge normal 1']);

  // No pass is started here: showing the hidden account is what sets discovery going, and it stops
  // at the next empty one, index 2.
  await wallet.dispatch(changeAccountVisibility(wallet.account('doge', 1)));
  await ended(wallet);
  expect(wallet.account('doge', 2)).toMatchObject({ empty: true, visible: false });

  await wallet.dispatch(changeNetworks(['dash']));
  // Once more, while the pass for the first choice runs.
  await wallet.dispatch(changeNetworks(['eth']));
  await ended(wallet);
  expect(names(wallet)).toEqual(['eth normal 0', 'eth normal 1']);
  expect(wallet.getState().wallet.selectedAccount).toMatchObject({ loader: 'account-not-enabled' });
  // Its last account is gone, so the backend was closed, and without accounts nothing reconnects
  // it.
  expect(wallet.getState().wallet.blockchain.doge!.connected).toBe(false);
  expect(locks(wallet)).toEqual([]);
});

test('who wants a new account gets the one behind that which was kept hidden and has been paid', async () => {
  const wallet = await start({ networks: ['btc'] });
  await wallet.discover();
  const { address } = wallet.account('btc', 1).addresses!.unused[0]!;
  // Index 1 is still hidden. The payment reaches it as a notification, and the refresh that
  // follows shows it, since an account that isn't empty becomes visible.
  await wallet.world.pay('btc', address, '1000000');
  await wallet.until(() => wallet.account('btc', 1).visible);
  // The payment alone starts no search; the account behind it is only looked for when the dialog
  // to add one opens.
  expect(wallet.account('btc', 2)).toBeUndefined();
  wallet.dispatch(openModal({ type: 'add-account', device: wallet.getState().orvel.device! }));
  await wallet.until(() => wallet.account('btc', 2));
  await ended(wallet);
});

test('leaving the wallet cancels the call and then changes the route; coming back goes on', async () => {
  const wallet = await start({ networks: ['btc', 'eth'] });
  await stall(wallet);
  // Not awaited, so that the moment between the cancel and the change of page can be checked: the
  // route has to stay until the device is free.
  const leaving = wallet.dispatch(goto('settings-index'));
  expect(wallet.calls.at(-1)).toEqual({ method: 'cancel', params: 'discovery_interrupted' });
  expect(wallet.getState().router.app).toBe('wallet');
  await leaving;
  expect(wallet.getState().router.app).toBe('settings');
  // Eth gave no answer, so the four are bitcoin's. Being interrupted by the user is no error,
  // hence none in the record.
  expect(record(wallet)).toMatchObject({ status: STOPPED, loaded: 4 });
  expect(record(wallet).error).toBeUndefined();
  expect(wallet.getState().wallet.selectedAccount.status).toBe('none');
  expect(locks(wallet)).toEqual([]);

  await wallet.discover();
  expect(names(wallet)).toHaveLength(7);
  expect(new Set(names(wallet)).size).toBe(7);
  expect(errors(wallet)).toEqual([]);
});

test('who turns back before the discovery has stopped ends in the wallet, with all accounts', async () => {
  const wallet = await start({ networks: ['btc', 'eth'] });
  await stall(wallet);
  // Both begin before either has ended, so the second finds the first still waiting for the pass
  // to stop.
  await Promise.all([
    wallet.dispatch(goto('settings-index')),
    wallet.dispatch(goto('wallet-index', { symbol: 'eth', accountIndex: 0 })),
  ]);
  await ended(wallet);
  expect(wallet.getState().wallet.selectedAccount.account?.symbol).toBe('eth');
  expect(locks(wallet)).toEqual([]);
});

test('a wallet that is unplugged in the middle leaves nothing behind, and is found again', async () => {
  const wallet = await start({ networks: ['btc', 'eth'] });
  await stall(wallet);
  await wallet.host.device.control('unplug');
  await wallet.until(({ orvel }) => !orvel.device && !orvel.locks.length);
  expect(wallet.getState().wallet).toMatchObject({ accounts: [], discovery: [], graph: { data: [] } });

  await wallet.host.device.control('plug');
  await ended(wallet);
  expect(names(wallet)).toHaveLength(7);
  expect(locks(wallet)).toEqual([]);
});

test('a wallet that is forgotten in the middle frees the device for the next', async () => {
  const wallet = await start({ networks: ['btc', 'eth'] });
  await stall(wallet);
  wallet.dispatch(forgetDevice(wallet.getState().orvel.device!));
  expect(wallet.getState().wallet).toMatchObject({ accounts: [], discovery: [] });
  await wallet.until(({ orvel }) => !orvel.locks.length);
  await wallet.dispatch(goto('orvel-index'));
  await ended(wallet);
  expect(names(wallet)).toHaveLength(7);
  expect(errors(wallet)).toEqual([]);
  expect(locks(wallet)).toEqual([]);
});

test('coins that the firmware lacks are left out', async () => {
  const wallet = await start({ device: { model: 'ilvar' }, networks: ['eth', 'xrp', 'txrp'] });
  await wallet.discover();
  expect(names(wallet)).toEqual(['eth normal 0', 'eth normal 1']);
  // Coins without support count neither as failed nor in the total: only eth's two accounts make
  // it up, and both were found.
  expect(record(wallet)).toMatchObject({ failed: [], loaded: 2, total: 2 });
});

test('coins that the core refuses, for the firmware or for want of a server, stop no other', async () => {
  const wallet = await start({ device: { model: 'ilvar' }, networks: ['eth', 'xrp', 'regtest', 'txrp'] });
  await wallet.host.connect.blockchainSetCustomBackend({ coin: 'regtest' });
  // Only the core is to know what the firmware lacks.
  const reports = wallet.host.events.filter(({ type }) => type === 'device-connect');
  // With the list of missing capabilities emptied, the app's own filter lets xrp and txrp through,
  // and the refusal has to come from the core.
  wallet.dispatch({
    type: 'device-changed',
    payload: { ...reports[0]!.payload, unavailableCapabilities: {} },
  });
  // Later events from the core would bring the list back, so each is followed by a copy without
  // it.
  wallet.host.connect.on('DEVICE_EVENT', ({ type, payload }) => {
    if (type === 'device-changed')
      wallet.dispatch({ type, payload: { ...payload, unavailableCapabilities: {} } });
  });
  await wallet.discover('xrp');

  expect(names(wallet)).toEqual(['eth normal 0', 'eth normal 1']);
  const { failed } = record(wallet);
  expect(failed.filter(({ fwException }) => fwException).map(({ symbol }) => symbol)).toEqual([
    'xrp',
    'txrp',
  ]);
  expect(new Set(failed.map(({ symbol }) => symbol))).toEqual(new Set(['regtest', 'xrp', 'txrp']));
  expect(getDiscoveryPercent(record(wallet))).toBe(100);
  expect(wallet.getState().wallet.selectedAccount).toMatchObject({ loader: 'account-not-loaded' });
  expect(errors(wallet)).toEqual([]);
});

test('a backend that dies in the middle costs only its own account, until the user tries again', async () => {
  const wallet = await start({ networks: ['btc', 'eth'] });
  await wallet.world.chain.control('btc', 'fault', { fault: 'reset', method: 'getAccountUtxo' });
  await wallet.discover();
  expect(record(wallet).failed).toMatchObject([{ symbol: 'btc', accountType: 'normal', index: 0 }]);
  // Seven less two: the failed account, and the one behind it, which isn't looked for while it is
  // unknown whether the first is used.
  expect(names(wallet)).toHaveLength(5);
  expect(getDiscoveryPercent(record(wallet))).toBe(100);

  await Promise.all([wallet.dispatch(restartDiscovery()), wallet.dispatch(restartDiscovery())]);
  expect(record(wallet)).toMatchObject({ status: COMPLETED, failed: [], loaded: 7 });
  expect(wallet.getState().wallet.selectedAccount.status).toBe('loaded');
  expect(locks(wallet)).toEqual([]);
});

test('a token with absurd decimals is left out, and keeps neither its account nor the device', async () => {
  const wallet = await start({ scene: 'usual', networks: ['eth'] });
  const fault = { fault: 'alter', method: 'getAccountInfo', value: 1e18, times: 100 };
  await wallet.world.chain.control('eth', 'fault', { ...fault, field: 'data.tokens.0.decimals' });
  await wallet.discover();
  // Fields not named here may differ, but toMatchObject compares arrays with their length, so a
  // third token would fail.
  expect(wallet.account('eth')).toMatchObject({
    formattedBalance: '2.32795884',
    tokens: [{ symbol: 'usdt' }, { symbol: 'dai' }],
  });
  expect(locks(wallet)).toEqual([]);
});

test('an account that no record can be made of counts as failed', async () => {
  const device = createDevice({ state: 'wallet@A:1' });
  // The call succeeds, but its answer lacks balances and more, so it is the making of the record
  // that fails.
  const { dispatch, getState } = createTestStore(
    { getAccountInfo: () => success([{ descriptor: 'D', history: { transactions: [{}] } }]) },
    {
      state: createState({
        devices: [device],
        orvel: { device },
        wallet: { settings: { enabledNetworks: ['doge'] } },
      }),
    },
  );
  dispatch(createDiscovery('wallet@A:1', device));
  await dispatch(runDiscovery());
  expect(getState().wallet).toMatchObject({
    accounts: [],
    discovery: [{ status: COMPLETED, failed: [{ symbol: 'doge', index: 0, error: expect.any(String) }] }],
  });
  expect(getState().orvel.locks).toEqual([]);
});

test.each([
  ['the same', 'secret', false],
  ['another', 'secert', true],
])('the passphrase of an empty hidden wallet is asked for again: %s one', async (_, second, isInDoubt) => {
  const wallet = await start({ device: { passphrase: true }, networks: ['eth'] });
  // The first answer opens the wallet, the second confirms it; with both taken, the list is empty.
  const answers = ['secret', second];
  wallet.host.connect.on('ui-request_passphrase', () =>
    wallet.dispatch(onPassphraseSubmit(answers.shift()!, false)),
  );
  await wallet.discover();
  await wallet.until((state) => !getDiscoveryForDevice(state)!.authConfirm);
  expect(answers).toEqual([]);
  // Differing answers leave the doubt on the device, though the record's own question is settled
  // either way.
  expect(!!wallet.getState().orvel.device!.authConfirm).toBe(isInDoubt);
  expect(locks(wallet)).toEqual([]);
});
