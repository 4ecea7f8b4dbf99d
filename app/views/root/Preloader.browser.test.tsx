/*
 * Runs the gate in a real browser against a prepared store and checks which layer wins. Each test
 * starts from `show`, dispatches an action that changes the gate's decision, then waits for the
 * new screen before it asserts that the old one is gone. Pictures are taken only once the awaited
 * element is visible.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { openModal } from '../../actions/modal/modalActions.ts';
import { setDbError } from '../../actions/orvel/orvelActions.ts';
import type { AppState } from '../../state/AppState.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { Patch } from '../../testing/createState.ts';
import { createDevice } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { routeInfoForUrl } from '../../utils/router/routeInfoForUrl.ts';
import { Preloader } from './Preloader.tsx';
import './global.css';

const device = createDevice({ state: 'wallet@A:1' });

/**
 * Both `loaded` flags and a transport are needed, or the gate would stay at its loading screen and
 * "The page" would never appear.
 */
const show = (wallet: Patch<AppState['wallet']> = {}) =>
  renderScreen(
    <div id="app" style={{ height: '100vh' }}>
      <Preloader>The page</Preloader>
    </div>,
    {
      router: { loaded: true, url: '/', ...routeInfoForUrl('/') },
      orvel: { loaded: true, transport: { type: 'bridge' }, device },
      devices: [device],
      wallet,
    },
  );

test.each([
  ['blocked', 'Database upgrade blocked by another app instance'],
  ['blocking', 'This instance is blocking a database upgrade'],
  ['unreadable', "Your stored data can't be read"],
] as const)('a database that is %s leaves nothing but its dialog', async (variant, name) => {
  // The page is seen first, so its later absence proves that the error unmounted it.
  const { store, picture } = await show();
  await expect.element(page.getByText('The page')).toBeVisible();
  await store.dispatch(setDbError(variant));
  await expect.element(page.getByRole('dialog', { name })).toBeVisible();
  await expect.element(page.getByText('The page')).not.toBeInTheDocument();
  await picture(`database-${variant}`);
});

// `authConfirm` on a running discovery is what makes the gate choose the loader.
test('the search of a wallet whose passphrase is unconfirmed covers the page, and gives way to a dialog', async () => {
  const { store, picture } = await show({
    discovery: [
      {
        deviceState: device.state!,
        status: DiscoveryStatus.RUNNING,
        authConfirm: true,
        index: 0,
        total: 10,
        loaded: 0,
        bundleSize: 0,
        failed: [],
        networks: ['btc'],
      },
    ],
  });
  const loader = page.getByTestId('@discovery/loader');
  await expect.element(loader).toBeVisible();
  await picture('discovery-loader');
  // Any open modal makes `isModalOpen` true, so the gate swaps the loader for `ModalManager`,
  // which draws the log.
  await store.dispatch(openModal({ type: 'log' }));
  await expect.element(page.getByTestId('@log/content')).toBeVisible();
  await expect.element(loader).not.toBeInTheDocument();
});
