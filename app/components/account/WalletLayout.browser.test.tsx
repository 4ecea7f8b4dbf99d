/*
 * Checks in a real browser what the account frame puts above or in place of its page. Each test
 * renders the layout through one helper, with the account state as a prop and the store state
 * beside it, and then reads the visible text, the store or the recorded calls. The two inputs are
 * separate: the prop decides between page and exception, while the backend banner takes its data
 * from the store.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { SelectedAccountState } from '../../state/wallet/SelectedAccountState.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { WalletLayout } from './WalletLayout.tsx';

/**
 * The account is a loose object with a cast, so a test can give just the fields its case needs.
 */
const show = (account: object, state = showAccount(createAccount())) =>
  renderScreen(
    <div style={{ minHeight: '100vh', padding: 16, background: 'var(--BG_GREY)' }}>
      <WalletLayout title="TR_NAV_TRANSACTIONS" account={account as SelectedAccountState}>
        The page
      </WalletLayout>
    </div>,
    state,
    { size: [800, 440] },
  );

/**
 * One shape serves all the loaders: the network supplies the name Litecoin, and the discovery
 * error is itself the text expected for discovery-error.
 */
const exception = (loader: string) => ({
  status: 'exception',
  loader,
  network: getNetwork('ltc'),
  discovery: { error: 'The device was disconnected' },
});

test.each([
  ['auth-failed', 'Authorization error'],
  ['discovery-empty', 'All coins are disabled in Settings.'],
  ['account-not-enabled', 'Litecoin not enabled in settings.'],
  ['account-not-loaded', 'We were unable to discover your accounts.'],
  ['discovery-error', 'The device was disconnected'],
  ['account-not-exists', 'Account does not exist'],
])('%s stands in for the page', async (loader, text) => {
  const { picture } = await show(exception(loader));
  await expect.element(page.getByText(text)).toBeVisible();
  expect(document.body.textContent).not.toContain('The page');
  await picture(`exception-${loader}`);
});

test('a coin that is off can be switched on from its page', async () => {
  const { store } = await show(exception('account-not-enabled'));
  await page.getByRole('button', { name: 'Find my Litecoin accounts' }).click();
  expect(store.getState().wallet.settings.enabledNetworks).toEqual(['btc', 'ltc']);
});

test('banners stand above the page in their order, and a lost backend can be tried at once', async () => {
  // Amounts are in drops, a millionth of an XRP: the balance of 19 XRP is below the reserve of 20,
  // which the last banner mentions.
  const misc = { sequence: 0, reserve: '20000000' };
  const account = createAccount({
    symbol: 'xrp',
    networkType: 'ripple',
    balance: '19000000',
    misc,
    marker: undefined,
  });
  // Ten minutes ahead, so the countdown can't run out during the test and turn the button to
  // loading.
  const reconnection = { id: 0, count: 1, time: Date.now() + 600_000 };
  const state = showAccount(account, { wallet: { blockchain: { xrp: { reconnection } } } });
  const mode = ['device-disconnected', 'backend-disconnected', 'auth-confirm-failed', 'device-unavailable'];
  const { store, picture } = await show({ status: 'loaded', account, mode }, state);
  // The pattern is open at its start but anchored at its end: the notices must come in this order,
  // with the page's own text last.
  await expect
    .poll(() => document.body.textContent)
    .toMatch(
      /Backend is disconnected\. Reconnecting in \d+ sec.*Wrong passphrase.*Enable passphrase.*of 20 XRP.*The page$/,
    );
  await picture('account-banners');

  const connect = page.getByRole('button', { name: 'Connect' });
  await connect.click();
  expect(store.calls).toMatchObject([{ params: { coin: 'xrp' } }]);
  // The button is enabled again once the attempt has settled.
  await expect.element(connect).toBeEnabled();
});
