/*
 * Tests the application's start and its navigation from outside: history steps, unknown addresses,
 * reloads, the error screen and the limit on loading. Each test starts its own application and
 * first waits for a sign that it is ready. Helpers turn browser events and database transactions
 * into promises, so that a test goes on only after they have ended.
 */
import { afterEach, expect, test } from 'vitest';
import { withDatabase } from '../../../scripts/e2e/pageStore.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

const click = (name: string) => app.page.getByRole('button', { name, exact: true }).first().click();
const seeWallet = () => app.page.getByTestId('@menu/switch-device').getByText('Standard wallet').waitFor();
/**
 * Checks the menu's current entry as well as the address, since one could change without the
 * other.
 */
const expectPage = async (route: string, path: string) => {
  await app.page.locator(`[data-test="@orvel/menu/${route}"][aria-current]`).waitFor();
  await expect.poll(() => new URL(app.page.url()).pathname).toBe(path);
};

/** Ends when the step has been taken, and undone if it is to be. */
const step = (delta: number, moves = 1) =>
  app.page.evaluate(
    ([delta, moves]) =>
      new Promise<void>((resolve) => {
        // A refused step raises popstate twice, once for the step and once for its undoing.
        // Waiting for just the first would let the test go on in between.
        let count = 0;
        addEventListener('popstate', () => ++count === moves && resolve());
        history.go(delta);
      }),
    [delta, moves],
  );

test('back and forward work, and are refused under a dialog', async () => {
  app = await startApp();
  await seeWallet();
  await click('Notifications');
  await click('Settings');
  await expectPage('settings-index', '/settings');
  // The history now holds "/", "/notifications" and "/settings", with the last one current. Two
  // steps back lead to "/", and one forward to "/notifications".
  await step(-2);
  await expectPage('orvel-index', '/');
  await step(1);
  await expectPage('notifications-index', '/notifications');

  await click('All activity');
  await app.page.getByTestId('@menu/switch-device').click();
  const dialog = app.page.getByRole('dialog');
  await dialog.waitFor();
  // Under the dialog, a step back and a step forward are each undone, hence two moves. The later
  // step to "/settings" shows that the entries ahead have survived.
  await step(-1, 2);
  await step(1, 2);
  await dialog.press('Escape');
  await dialog.waitFor({ state: 'detached' });
  await expectPage('notifications-index', '/notifications');
  // The page has never been unmounted.
  await app.page.getByRole('button', { name: 'All activity', pressed: true }).waitFor();

  await step(1);
  await expectPage('settings-index', '/settings');
  expect(app.errors).toEqual([]);
});

test('an address that leads nowhere says so, and a payment link in it is announced', async () => {
  app = await startApp();
  await seeWallet();
  // JavaScript prints this number as 1e-8 by default, so the expected text also shows that the
  // amount is kept in decimal form.
  const uri = encodeURIComponent('bitcoin:bc1qexample?amount=0.00000001');
  // pushState raises no popstate event, so one is dispatched by hand to make the application look
  // at the address.
  await app.page.evaluate((url) => {
    history.pushState(null, '', url);
    dispatchEvent(new PopStateEvent('popstate'));
  }, `/nowhere?uri=${uri}`);
  await app.see('Error 404: Link not found');
  await app.page.locator('[aria-live]').getByText('0.00000001 Bitcoin').waitFor();
  await app.picture('not-found');
  await click('Go to dashboard');
  await expectPage('orvel-index', '/');
  expect(app.errors).toEqual([]);
});

test('a reload gives back the device that the page was holding', async () => {
  app = await startApp({ scene: 'empty', devices: [{ model: 'ilvar', pin: '1234' }] });
  // While the PIN is asked for, no call is on its way whose end would free the device.
  const pin = app.page.getByTestId('@pin/submit-button');
  // The prompt needs a working session with the device. Its return after the reload shows that the
  // new page has got one.
  await pin.waitFor();
  await app.page.reload();
  await pin.waitFor();
});

/** Whether the database holds a mark, which it does from now on. */
const swapMark = () =>
  withDatabase(app.page, async (db) => {
    const transaction = db.transaction('orvelSettings', 'readwrite');
    const store = transaction.objectStore('orvelSettings');
    // Requests of one transaction run in order, so the count is taken before the put and tells of
    // the earlier state. Its result is read once the transaction is complete.
    const counting = store.count('mark');
    store.put({}, 'mark');
    await new Promise((resolve) => transaction.addEventListener('complete', resolve));
    return counting.result > 0;
  });

test('a page that fails to render gives the error screen, and both buttons bring the application back', async () => {
  app = await startApp();
  await seeWallet();
  // Leaves the first mark. The first round then finds it, as a plain reload keeps the storage, and
  // the second doesn't, as the storage was cleared.
  await swapMark();
  for (const [button, keepsStorage] of [
    ['Reload window', true],
    ['Clear storage and reload', false],
  ] as const) {
    // The page's code is loaded on demand, so aborting its request makes the rendering fail.
    await app.page.route('**/NotificationsPage-*.js', (route) => route.abort());
    await click('Notifications');
    await app.see('It appears something is broken.');
    await click(button).catch(() => {
      // The window may be gone before the click is reported.
    });
    await app.followRestart();
    await seeWallet();
    expect(await swapMark()).toBe(keepsStorage);
  }
});

test('a start that never ends is given up after 90 seconds', async () => {
  app = await startApp();
  await seeWallet();
  await app.page.clock.install({ time: 0 });
  // The paused clock moves only by fastForward, so the time that the test really takes doesn't
  // count.
  await app.page.clock.pauseAt(60_000);
  await app.page.addInitScript(() => {
    // The request returned here never raises an event, so opening the database neither succeeds
    // nor fails. The line below lets it pass as an IDBRequest wherever instanceof is asked.
    IDBFactory.prototype.open = () => new EventTarget() as IDBOpenDBRequest;
    Object.defineProperty(IDBRequest, Symbol.hasInstance, { value: () => true });
  });
  await app.page.reload();
  const loading = app.page.getByTestId('@orvel/loading');
  await loading.waitFor();
  // After 89 seconds the spinner must still be there; one more second reaches the limit of 90.
  await app.page.clock.fastForward(89_000);
  await loading.waitFor();
  await app.page.clock.fastForward(1000);
  await app.see('Loading takes too long');
});
