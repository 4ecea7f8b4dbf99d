/*
 * Labels a wallet, an account, an output and an address, restarts the app and looks for the labels
 * again, once for each place that can keep them. The keyring must be started before the app, which
 * gets its bus address through the environment. After the restart the labels are also searched for
 * and looked up in exported files, and at last the provider is disconnected.
 */
import { readFileSync } from 'node:fs';
import type { Locator } from 'playwright';
import { afterEach, expect, test } from 'vitest';
import { startKeyring } from '../../../desktop/testing/startKeyring.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
let keyring: Awaited<ReturnType<typeof startKeyring>>;
// The keyring is stopped after the app that uses it, and also when stopping the app fails.
afterEach(() => app.stop().finally(keyring.stop));

/**
 * The rest of the id differs from label to label, so the first of its type on the page is taken.
 */
const label = (type: string) => app.page.getByTestId(new RegExp(`^@metadata/${type}Label/`)).first();

/**
 * Waits for the account before the progress bar, since a missing bar alone could also mean that
 * discovery hasn't begun.
 */
const openAccount = async () => {
  await app.page.getByRole('button', { name: 'My accounts' }).click();
  await app.page.getByTestId('@account-menu/xrp/normal/0').waitFor();
  await app.page.getByTestId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
};

/**
 * Waits until the button is enabled. The key leaves the pointer where it is.
 */
const startEditing = (place: Locator) => place.locator('button:enabled').press('Enter');

const enter = async (place: Locator, text: string, picture?: string) => {
  // Typing goes to whatever has the focus, so the input must have it first.
  await app.page.locator('[data-test="@metadata/input"]:focus').waitFor();
  if (picture) await app.picture(picture);
  await app.page.keyboard.type(text);
  await app.page.keyboard.press('Enter');
  await place.getByText('Renamed').waitFor();
};

/**
 * Answers in the tab opened last, where count is the number opened so far: with 2 it takes index
 * 1. The address keeps its path and query, but its host is replaced by that of the test's own
 * services.
 */
const signIn = async (answer: string, count: number) => {
  await expect.poll(() => app.opened().length).toBe(count);
  const tab = await app.browse(app.opened()[count - 1]!.replace(/^https:\/\/[^/]+/, app.world.services.url));
  await tab.getByRole('button', { name: answer }).click();
};

const search = async (text: string) => {
  await app.page.keyboard.press('Control+f');
  await app.page.getByTestId('@wallet/accounts/search-transactions').fill(text);
  // Just one transaction may be left, and it must show the text.
  await expect
    .poll(() => app.page.getByRole('article').allTextContents())
    .toEqual([expect.stringContaining(text)]);
};

test.each([
  ['Local file system', 'Labels are saved on this computer'],
  ['Dropbox', 'Connected to Dropbox as Alice'],
  ['Google Drive', 'Connected to Google as Alice'],
])('four labels kept in %s are there after a restart', { timeout: 240_000 }, async (provider, connection) => {
  keyring = await startKeyring();
  app = await startApp({ env: { DBUS_SESSION_BUS_ADDRESS: keyring.address } });
  await openAccount();
  await app.page.getByTestId('@menu/switch-device').click();
  await startEditing(label('wallet'));
  const choice = app.page.getByRole('button', { name: provider });
  await choice.click();
  // The local file system needs no sign-in. The others go through three: one allowed but met by a
  // server error, one cancelled and one that succeeds.
  if (provider !== 'Local file system') {
    await app.world.services.fault({ path: provider === 'Dropbox' ? '/2/' : '/drive/', fault: 'error' });
    await signIn('Allow', 1);
    await app.see('Failed to connect to labeling provider');
    await app.picture('labels-picker');
    await choice.click();
    await signIn('Cancel', 2);
    // This click waits until the buttons are enabled again after the refusal.
    await choice.click();
    await signIn('Allow', 3);
  }
  // The editing begun before the choice goes on by itself once the provider is connected, without
  // a second press.
  await enter(label('wallet'), 'Family', 'labels-wallet');
  // A tooltip under the pointer would take an Escape.
  await app.page.getByTestId('@modal/close-button').click();
  await app.page.getByTestId('@modal/switch-device').waitFor({ state: 'detached' });
  await startEditing(label('account'));
  await enter(label('account'), 'Household', 'labels-account');
  await startEditing(label('output'));
  await enter(label('output'), 'Sold the bicycle', 'labels-output');
  await app.page.getByTestId('@wallet/menu/wallet-receive').click();
  await startEditing(label('address'));
  await enter(label('address'), 'From Anna');
  await app.picture('labels-address');

  await app.restart();
  const { page } = app;
  await openAccount();
  await label('account').getByText('Household').waitFor();
  await page.getByTestId('@menu/switch-device').getByText('Family').waitFor();
  // The label of an address finds its transaction, too.
  await search('From Anna');
  await search('Sold the bicycle');
  await label('output').getByRole('button').click();
  await app.picture('labels-menu');
  await page.getByText('Copy address').click();
  await app.see('Copied');

  for (const type of ['csv', 'json']) {
    await page.getByTestId('@wallet/accounts/export-transactions/dropdown').click();
    await page.getByTestId(`@wallet/accounts/export-transactions/${type}`).click();
    const toast = await page.getByText(new RegExp(`^Saved as .*\\.${type}$`)).textContent();
    // The toast names the path of the file, so without its opening words it can be read directly.
    expect(readFileSync(toast!.replace('Saved as ', ''), 'utf8')).toContain('Sold the bicycle');
  }

  await page.getByRole('button', { name: 'Settings' }).click();
  await app.see(connection);
  await app.picture('labels-settings');
  await page.getByRole('button', { name: 'Disconnect' }).click();
  await app.see('Your labels are not saved yet');
  expect(app.errors).toEqual([]);
});
