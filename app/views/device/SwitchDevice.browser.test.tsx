/*
 * Runs the wallet switcher in a browser against a store with three devices: a selected one, a
 * disconnected one with two wallets, and an unacquired one. `show` renders it and opens its route
 * above a chosen background; the tests then click and compare what is on the page, in the store
 * and in the recorded device calls.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { goto } from '../../actions/router/goto.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { failure } from '../../testing/createTestStore.ts';
import { createAccount, createDevice } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { SwitchDevice } from './SwitchDevice.tsx';

/**
 * Shared by the two wallets of one device: the same `id`, told apart by `instance` and `state`.
 */
const away = { id: 'B', path: '', label: 'Spare', connected: false, available: false, remember: true, ts: 1 };
const devices = [
  createDevice({ state: 'wallet@A:1', instance: 1, ts: 1 }),
  createDevice({ ...away, state: 'hidden@B:1', instance: 1, useEmptyPassphrase: false, walletNumber: 1 }),
  createDevice({ ...away, state: 'new@B:2', instance: 2 }),
  createDevice({
    type: 'unacquired',
    id: undefined,
    features: undefined,
    path: '3',
    label: 'Unacquired device',
  }),
];
/**
 * `new@B:2` gets no record, which makes it the undiscovered wallet of the first test.
 */
const discovery = ['wallet@A:1', 'hidden@B:1'].map(
  (deviceState): DiscoveryRecord => ({
    deviceState,
    status: DiscoveryStatus.COMPLETED,
    authConfirm: false,
    index: 0,
    total: 0,
    loaded: 0,
    bundleSize: 0,
    failed: [],
    // The second one was never searched to its end.
    networks: deviceState === 'hidden@B:1' ? ['doge'] : [],
  }),
);

const show = async (background: RouteName = 'settings-index') => {
  const screen = await renderScreen(
    <SwitchDevice cancelable onCancel={() => {}} />,
    {
      devices,
      orvel: { device: devices[0], loaded: true },
      wallet: { discovery, accounts: [createAccount()] },
    },
    { answers: { applySettings: () => failure('Cancelled') } },
  );
  // The background has to be opened first: it decides where the app goes once a wallet is chosen,
  // `/accounts` above `wallet-send` but `/` above the settings.
  await screen.store.dispatch(goto(background));
  await screen.store.dispatch(goto('orvel-switch-device'));
  return screen;
};

test('each device offers what it can do now', async () => {
  const { store, picture } = await show();
  const spare = page.getByRole('region', { name: 'Spare' });
  await expect.element(spare.getByRole('button', { name: 'Add Hidden wallet' })).toBeDisabled();
  await expect.element(spare.getByText('Click to discover wallet')).toBeVisible();
  // The device has two wallets, but only the discovered `hidden@B:1` has a switch to be
  // remembered.
  expect(spare.getByRole('switch').elements()).toHaveLength(1);
  await expect.element(spare.getByText('Some of your accounts are missing')).toBeVisible();
  await picture('switch-device');

  await page.getByRole('button', { name: 'Refresh' }).click();
  expect(store.calls.at(-1)).toMatchObject({ method: 'getFeatures', params: { device: { path: '3' } } });
  // The device refuses to take passphrases.
  await page.getByRole('region', { name: 'Mine' }).getByText('Add Hidden wallet').click();
  // `show` makes `applySettings` fail, so the error is toasted and the switcher stays open.
  await expect.poll(() => store.toasts.at(-1)?.entry).toMatchObject({ error: 'Cancelled' });
  expect(store.getState().router.app).toBe('switch-device');
});

// Either ground is enough for the note: accounts that failed, or networks left to search.
test.each<[string, Partial<DiscoveryRecord>]>([
  [
    'couldn’t be loaded',
    { failed: [{ symbol: 'btc', accountType: 'taproot', index: 0, error: 'No answer' }] },
  ],
  ['are still to be found', { networks: ['doge'] }],
])('a wallet whose accounts %s isn’t listed as complete', async (_, changes) => {
  const { store } = await show();
  const note = page.getByRole('region', { name: 'Mine' }).getByText('Some of your accounts are missing');
  await expect.element(page.getByText('1 account')).toBeVisible();
  // Read at once, without waiting, so it comes after the account count is visible; earlier it
  // would also pass on a page not yet drawn.
  expect(note.elements()).toEqual([]);
  await store.dispatch({ type: '@discovery/update', payload: { deviceState: 'wallet@A:1', ...changes } });
  await expect.element(note).toBeVisible();
});

test.each<[RouteName, string]>([
  ['wallet-send', '/accounts'],
  ['settings-index', '/'],
])('a wallet that is chosen above %s opens at %s', async (background, url) => {
  const { store } = await show(background);
  await page.getByText('Hidden wallet #1').click();
  await expect.poll(() => store.getState().router.url).toBe(url);
  // By then the wallet must be the selected one, and no lock may be left behind.
  expect(store.getState().orvel).toMatchObject({ device: { state: 'hidden@B:1' }, locks: [] });
});
