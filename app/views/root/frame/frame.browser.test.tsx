/*
 * Exercises the frame with a real store, real layout and real key presses. `show` mounts the
 * layout around fixed content, and `showAccount` builds on it by navigating to an account and
 * waiting for its balance. Because no route switch is mounted, navigation changes the router's
 * state and the frame around the content, but not the content itself. The tests therefore check
 * addresses, menus and scrolling rather than pages.
 */
import { useContext, useLayoutEffect } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onCancel, openModal } from '../../../actions/modal/modalActions.ts';
import { goto } from '../../../actions/router/goto.ts';
import { AccountTopPanel } from '../../../components/account/AccountTopPanel.tsx';
import { LayoutContext } from '../../../components/common/LayoutContext.ts';
import { SettingsLayout } from '../../../components/settings/SettingsLayout.tsx';
import type { Account } from '../../../state/wallet/Account.ts';
import { DiscoveryStatus } from '../../../tables/ACTION_TYPES.ts';
import { createAccount, createDevice, createReport } from '../../../testing/records.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { WindowSizeListener } from '../listeners/windowListeners.tsx';
import { OrvelLayout } from './OrvelLayout.tsx';
import '../global.css';

/** Remembered and unplugged, so that no discovery starts. */
const device = createDevice({ state: 'wallet@A:1', ts: 1, remember: true, connected: false });

/**
 * Stands in for a wallet page: it hands over the account panel as the app menu and prints where
 * the frame wants the menu. Its 2000 pixels exceed the window's 800, so the area can scroll.
 */
const AccountPage = () => {
  const { setLayout, isMenuInline } = useContext(LayoutContext);
  useLayoutEffect(() => setLayout?.('Account', undefined, <AccountTopPanel />), [setLayout]);
  return <div style={{ height: 2000 }}>{isMenuInline ? 'Menu inline' : 'Menu beside'}</div>;
};

/**
 * The account's symbol is used for the enabled networks and the finished discovery too, so the
 * three agree whichever coin a test picks.
 */
const show = (
  content = <AccountPage />,
  { account = createAccount(), selected = device, width = 1280 } = {},
) =>
  renderScreen(
    <div id="app" style={{ height: '100vh' }}>
      <WindowSizeListener />
      <OrvelLayout>{content}</OrvelLayout>
    </div>,
    {
      orvel: { device: selected },
      devices: [selected],
      wallet: {
        accounts: [account],
        settings: { enabledNetworks: [account.symbol] },
        discovery: [
          {
            deviceState: device.state,
            status: DiscoveryStatus.COMPLETED,
            failed: [],
            networks: [account.symbol],
          } as never,
        ],
      },
    },
    { size: [width, 800] },
  );

/**
 * The route names the account by symbol, index and type, so these are taken from the created
 * account and follow the overrides. Waiting for the balance ensures that the panel is drawn before
 * a test goes on.
 */
const showAccount = async (fields: Partial<Account> = {}, width?: number) => {
  const account = createAccount({ formattedBalance: '1.25', ...fields });
  const screen = await show(<AccountPage />, { account, width });
  const { symbol, accountType } = account;
  await screen.store.dispatch(goto('wallet-index', { symbol, accountIndex: 0, accountType }));
  await expect.element(page.getByTestId('@wallet/account/balance')).toHaveTextContent('1.25');
  return screen;
};

/**
 * Reads the whole document in its order, so entries in the opened menu are counted along with the
 * buttons in the bar.
 */
const getItems = () =>
  [...document.querySelectorAll('[data-test^="@wallet/menu/wallet-"]')].map((item) => item.textContent);

test.each([
  [{}, 'Transactions,Details,Send,Receive,Trade,Sign & verify'],
  [{ accountType: 'taproot' }, 'Transactions,Details,Send,Receive,Trade'],
  [
    { symbol: 'eth', networkType: 'ethereum' },
    'Transactions,Tokens,Send,Receive,Trade,Add token,Sign & verify',
  ],
  [{ symbol: 'xrp', networkType: 'ripple' }, 'Transactions,Send,Receive,Trade'],
] as const)('an account with %o offers %s', async (fields, items) => {
  await showAccount(fields);
  // The extra menu isn't there for every account; `query` returns null then, and the click is
  // skipped instead of timing out.
  const more = page.getByTestId('@wallet/menu/extra-dropdown');
  if (more.query()) await more.click();
  // Polling allows for entries that appear only some time after the click.
  await expect.poll(() => getItems().join()).toBe(items);
});

// At a width of 400 "Send" still has room while "Receive" has to be picked from the menu. Both
// addresses end in `/btc/0/segwit`, which shows that the account survives the navigation.
test('in a narrow window the buttons that have no room move into a menu, and come back with it', async () => {
  const { store } = await showAccount({ accountType: 'segwit' }, 400);
  await expect.element(page.getByText('Menu inline')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Send' })).toBeVisible();
  await page.getByRole('button', { name: 'More options' }).click();
  await page.getByRole('menuitem', { name: 'Receive' }).click();
  expect(store.getState().router.url).toBe('/accounts/receive#/btc/0/segwit');

  // "My accounts" is already the current destination here, so the click leads back within the
  // wallet and keeps the account. Only then is the window widened, and "Send" must work from the
  // bar again.
  await page.getByRole('button', { name: 'My accounts' }).click();
  await page.viewport(1280, 800);
  await expect.element(page.getByText('Menu beside')).toBeVisible();
  await page.getByRole('button', { name: 'Send' }).click();
  expect(store.getState().router.url).toBe('/accounts/send#/btc/0/segwit');
});

test('a form keeps its account in view while it scrolls, and the next page starts at the top', async () => {
  const { picture } = await showAccount();
  await page.getByRole('button', { name: 'Send' }).click();
  const area = page.getByRole('main').element();
  area.scrollTo(0, 600);
  const bar = page.getByTestId('@wallet/menu/sticky');
  // The text of neighbouring elements is joined without a space: the label "Bitcoin #1" and the
  // balance "1.25" read as "#11.25".
  await expect.element(bar).toHaveTextContent('Send · Bitcoin #11.25');
  await expect.element(bar).toBeInViewport();
  await picture('sticky-account');
  await bar.getByRole('button', { name: 'Close' }).click();
  await expect.element(page.getByRole('button', { name: 'Transactions' })).toHaveAttribute('aria-current');
  // Closing the form changes the address, so the area goes from 600 back to 0.
  expect(area.scrollTop).toBe(0);
});

test('the settings have their menu and title', async () => {
  const { store, picture } = await show(<SettingsLayout />);
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Crypto' }).click();
  expect(store.getState().router.url).toBe('/settings/coins');
  // The title travels from the settings page through `setLayout` to the frame's page head.
  expect(document.title).toBe('Settings');
  await picture('settings-menu');
});

test('F1 opens and closes the guide, and Escape closes it unless a dialog is open', async () => {
  const { store } = await show();
  const press = async (key: string) => {
    await userEvent.keyboard(`{${key}}`);
    return store.getState().guide.open;
  };
  // The presses run one after another, each reading the state after its key: Escape leaves a
  // closed guide closed, then F1 opens, closes and opens it. The guide has to end up open for the
  // steps below.
  expect([await press('Escape'), await press('F1'), await press('F1'), await press('F1')]).toEqual([
    false,
    true,
    false,
    true,
  ]);
  // Nothing here renders modals, so the dialog exists only in the store. Escape can't close it,
  // which is why `onCancel` is dispatched before the last press.
  store.dispatch(openModal({ type: 'add-token' }));
  expect(await press('Escape')).toBe(true);
  store.dispatch(onCancel());
  expect(await press('Escape')).toBe(false);
});

// The occupied status puts the device among those that need a refresh, so the button appears.
test('the device box takes back a device that is used elsewhere, and shakes for another one', async () => {
  const { store } = await show(<AccountPage />, {
    selected: { ...device, connected: true, status: 'occupied' },
  });
  await page.getByRole('button', { name: 'Refresh' }).click();
  expect(store.calls.map(({ method }) => method)).toContain('getFeatures');
  // The refresh button sits beside the wallet's button and not inside it, so its click mustn't
  // open the switcher as well.
  expect(store.getState().router.app).not.toBe('switch-device');

  const box = page.getByTestId('@menu/switch-device').element();
  let shakes = 0;
  box.addEventListener('animationstart', () => shakes++);
  // A report with another id and path raises the count from 1 to 2, which must start the animation
  // exactly once.
  store.dispatch({ type: 'device-connect', payload: createReport({ id: 'B', path: '2' }) });
  await expect.poll(() => shakes).toBe(1);
});
