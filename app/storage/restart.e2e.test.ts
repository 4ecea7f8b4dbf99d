/*
 * Runs the app against a controllable device to check what outlives a restart and what ejecting
 * removes, judged by the screen and by record counts in the database.
 */
import { afterEach, expect, test } from 'vitest';
import { countStored } from '../../scripts/e2e/pageStore.ts';
import { type StartedApp, startApp } from '../../scripts/e2e/startApp.ts';

/**
 * Shared so that the hook can stop the app even when the test fails midway.
 */
let app: StartedApp;
afterEach(() => app.stop());

test('a remembered wallet is there after a restart without its device, and an ejected one is not', async () => {
  app = await startApp();
  await app.page.getByTestId('@orvel/menu/wallet-index').click();
  await app.page.getByTestId('@account-menu/xrp/normal/0').waitFor();
  await app.page.getByTestId('@menu/switch-device').click();
  await app.page.getByRole('switch').click();
  // Saving lags behind the click, so quitting before rows exist could lose them.
  await expect.poll(() => countStored(app.page, 'txs')).toBeGreaterThan(0);

  await app.quit();
  // Unplugged while the app is down, so the relaunch has only stored data to show.
  await app.device.control('unplug');
  await app.launch();
  await app.page.getByTestId('@orvel/menu/wallet-index').click();
  await app.see('Received BTC');
  await app.picture('remembered');

  await app.page.getByTestId('@menu/switch-device').click();
  await app.page.getByTestId(/eject-button$/).click();
  for (const store of ['devices', 'accounts', 'txs', 'discovery', 'graph'])
    await expect.poll(() => countStored(app.page, store)).toBe(0);
  expect(app.errors).toEqual([]);
});
