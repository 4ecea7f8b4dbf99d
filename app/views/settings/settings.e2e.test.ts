/*
 * Drives the whole application through its settings and checks what lasts: in the page's database,
 * in files on disk and on the device. Each test starts its own `app`, on which the helpers act,
 * and the hook stops it. Two tests first call `rememberWallet`, so that there is wallet data to be
 * erased by the reset or kept out of the exported log.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { SCENE_ACCOUNTS } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { withDatabase } from '../../../scripts/e2e/pageStore.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

/**
 * The helpers read `app` when called, so they act on the application of the running test.
 */
const click = (name: string) => app.page.getByRole('button', { name, exact: true }).click();
const openSettings = () => app.page.getByTestId('@orvel/menu/settings-index').click();
const choose = async (setting: string, name: string) => {
  await app.page.getByRole('combobox', { name: setting }).click();
  await app.page.getByRole('option', { name }).click();
};

/** Every record of every store. */
const readDatabase = () =>
  withDatabase(app.page, async (db) => {
    // IndexedDB reports by event, so each request is wrapped in a promise that `Promise.all` can
    // wait for.
    const read = (name: string) =>
      new Promise((resolve) => {
        const request = db.transaction(name).objectStore(name).getAll();
        request.onsuccess = () => resolve(request.result);
      });
    // A single string lets tests search for a text without knowing which store holds it.
    return JSON.stringify(await Promise.all([...db.objectStoreNames].map(read)));
  });

/**
 * Turns on the switch in the device menu once the XRP account is listed, then waits until its
 * descriptor is in the database. Going on earlier could restart or read before the wallet is
 * written.
 */
const rememberWallet = async () => {
  await app.page.getByTestId('@orvel/menu/wallet-index').click();
  await app.see(/^XRP/);
  await app.page.getByTestId('@menu/switch-device').click();
  await app.page.getByRole('switch').click();
  await expect.poll(readDatabase, { timeout: 45_000 }).toContain(SCENE_ACCOUNTS.xrp.descriptor);
  await app.page.keyboard.press('Escape');
};

test('settings take effect at once and survive a restart, until the application is reset', async () => {
  app = await startApp();
  await rememberWallet();
  await openSettings();
  await app.see('Color scheme');
  await app.picture('settings-general');
  await choose('Currency', 'EUR');
  await choose('Color scheme', 'Dark');
  await app.page.locator('html[data-theme=dark]').waitFor({ state: 'attached' });
  await app.page.getByRole('switch', { name: 'Error reports' }).setChecked(false);
  await choose('Language', 'English');
  const address = () => app.page.getByTestId('@settings/general/tor-address');
  await address().fill('127.0.0.1:9150');
  await address().blur();
  // Text that is no address is given up on blur, and the last valid address comes back.
  await address().fill('no address');
  await address().blur();
  await expect.poll(() => address().inputValue()).toBe('127.0.0.1:9150');
  await app.page.getByTestId('@settings/menu/settings-coins').click();
  await app.page.getByRole('switch', { name: 'Litecoin' }).click();
  // The new coin is appended after xrp. Waiting for it in the database keeps the restart from
  // overtaking the write.
  await expect.poll(readDatabase).toContain('"xrp","ltc"]');

  await app.restart();
  await openSettings();
  // The anchors demand the whole text, so a longer one that merely contains "Dark" does not count.
  for (const text of ['EUR', 'Dark', 'English']) await app.see(new RegExp(`^${text}$`));
  expect(await app.page.getByRole('switch', { name: 'Error reports' }).isChecked()).toBe(false);
  await expect.poll(() => address().inputValue()).toBe('127.0.0.1:9150');

  // A labels file is put beside the application's data to show that a reset leaves it untouched.
  const labels = join(app.dataFolder, 'labels', `${'a'.repeat(64)}.mtdt`);
  // The '..' takes the file name off again, which leaves the folder to create.
  mkdirSync(join(labels, '..'), { recursive: true });
  writeFileSync(labels, 'labels');
  await click('Reset app');
  // The reset restarts the application by itself, so the test follows it and does not call
  // `restart`.
  await app.followRestart();
  await openSettings();
  await app.see(/^USD$/);
  // The port is back from 9150 to the default 9050.
  await expect.poll(() => address().inputValue()).toBe('127.0.0.1:9050');
  const left = await readDatabase();
  for (const trace of ['My wallet', ...Object.values(SCENE_ACCOUNTS).map(({ descriptor }) => descriptor)])
    expect(left).not.toContain(trace);
  expect(readFileSync(labels, 'utf8')).toBe('labels');
  expect(app.errors).toEqual([]);
});

test('the exported log tells nothing of the wallet when the details are left out', async () => {
  app = await startApp();
  await rememberWallet();
  await openSettings();
  await click('Show log');
  const details = app.page.getByRole('switch', { name: 'Include balance related' });
  await details.setChecked(true);
  const whole = (await app.page.getByTestId('@log/content').textContent())!;
  // Collects what the full log tells of the wallet, to search the export for it. Values under
  // seven characters are passed over, since a short balance such as "0" could turn up anywhere.
  // '[redacted]' has ten and would match, so it is filtered out.
  const secrets = [
    'My wallet',
    ...[...whole.matchAll(/"(?:device_id|descriptor|address|balance|formattedBalance)": "([^"]{7,})"/g)].map(
      ([, value]) => value!,
    ),
  ].filter((value) => value !== '[redacted]');
  // Guards the last check, which an empty list of secrets would pass whatever the file held.
  expect(secrets).toContain(SCENE_ACCOUNTS.eth.descriptor);

  await details.setChecked(false);
  await app.picture('settings-log');
  await click('Export to file');
  const file = join(app.home, 'Downloads/brenik-orvel-log.txt');
  await expect.poll(() => existsSync(file)).toBe(true);
  const exported = readFileSync(file, 'utf8');
  // Actions of accounts are still in the file, so the secrets are not missing merely because the
  // log is empty.
  expect(exported).toContain('@account/');
  // Comparing a list with `[]` makes a failure name the values that leaked.
  expect([...new Set(secrets)].filter((secret) => exported.includes(secret))).toEqual([]);
});

test('the device page wipes the device', async () => {
  app = await startApp({ scene: 'empty' });
  await openSettings();
  await app.page.getByTestId('@settings/menu/settings-coins').click();
  await app.see('Testnet coins');
  await app.picture('settings-coins');
  await app.page.getByTestId('@settings/menu/settings-device').click();
  await app.see('Up to date');
  await app.picture('settings-device');
  await click('Wipe memory');
  // Both points have to be ticked before the button can be used.
  for (const point of ['deletes', 'does not'])
    await app.page.getByText(`I understand this action ${point}`).click();
  await app.page.getByTestId('@wipe/wipe-button').click();
  await app.see(/wiped/i);
});
