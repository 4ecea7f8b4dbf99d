/*
 * Drives the first setup from end to end on simulated devices, once with every step taken and once
 * with backup and PIN skipped and made up for later. Clicks act on the page while the person
 * object acts on the device, and the two must alternate in the order in which the program waits
 * for them. The helpers share the app variable, which each test sets first.
 */
import { afterEach, expect, test } from 'vitest';
import { checkPage } from '../../../scripts/e2e/checkPage.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';
import { personWith } from '../../testing/person.ts';

/**
 * The helpers read this at call time, so a test must assign it before it calls any of them.
 */
let app: StartedApp;
// Stops the app before reading its errors, so that errors recorded during the shutdown fail the
// test as well.
afterEach(async () => {
  await app.stop();
  expect(app.errors).toEqual([]);
});

/**
 * A string must equal the whole name, case included, while a regular expression may match a part
 * of it. Where several buttons match, the last in document order is taken.
 */
const click = (name: string | RegExp) =>
  app.page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .last()
    .click();
/**
 * Looks for the text before the page is checked, so that the check doesn't run on the screen
 * before.
 */
const look = async (text: string | RegExp, picture: string) => {
  await app.see(text);
  await checkPage(app, picture);
};
/**
 * The wait is needed because all() returns at once with whatever is there: on a page not yet
 * rendered the loop would tick nothing.
 */
const tickAll = async () => {
  await app.page
    .getByTestId(/@backup\/check-item/)
    .first()
    .waitFor();
  for (const item of await app.page.getByTestId(/@backup\/check-item/).all()) await item.click();
};

test('a new Ilvar gets firmware, a seed, a backup, a PIN, coins, a name and a homescreen', async () => {
  // The device starts without firmware, seed and label, so each part of the setup has something to
  // do.
  app = await startApp({
    scene: 'empty',
    firstRun: true,
    devices: [
      { model: 'ilvar', firmware: 'none', seed: undefined, label: undefined, auto: false, fingerprint: true },
    ],
  });
  const { page, device } = app;
  const person = personWith(device);

  await click('What data do we collect?');
  await look('Anonymous data collection', 'setup-01-consent');
  await click('Confirm');
  await look('Security check', 'setup-02-check');
  await page.getByText('hologram', { exact: true }).hover();
  await look('Verify your seal', 'setup-03-seal');
  await click('Setup Vexlon');
  await look('comes without firmware', 'setup-04-firmware');
  await click('Install');
  await look('Check fingerprint', 'setup-05-fingerprint');
  // Read before the press below, since that press lets the installation move on from this screen.
  const fingerprint = await page.getByTestId('@firmware/fingerprint').innerText();
  // The lines on the page, in lower case, must equal the last four entries of the screen that the
  // press reports.
  expect(fingerprint.toLowerCase().split('\n')).toEqual((await person.press()).screen.slice(-4));
  await page.getByTestId('@firmware/done').waitFor();
  await checkPage(app, 'setup-06-installed');
  await click('Continue');

  await look('Create new wallet', 'setup-07-choice');
  await click('Create new wallet');
  await look('Standard seed backup', 'setup-08-seed');
  await click(/Standard seed backup/);
  await person.press();
  await look('almost ready', 'setup-09-security');
  await click('Create backup');
  // With no card ticked the backup can't begin; tickAll then opens the way.
  expect(await page.getByRole('button', { name: 'Begin backup' }).isDisabled()).toBe(true);
  await tickAll();
  await checkPage(app, 'setup-10-backup');
  await click('Begin backup');
  await look('Confirm on', 'setup-11-writing');
  // Each press must report the next word position, from 1 to 24, so a skipped or repeated word
  // fails here.
  for (let word = 1; word <= 24; word++) expect((await person.press()).reset_word_pos).toBe(word);
  await look('Wallet backup complete', 'setup-12-backed-up');
  await click('Continue to PIN');

  // The keys are looked up only once the heading is there, and anew for each entry, because a
  // digit has to be translated into the key to click. All entries share one picture name.
  const enterPin = async (heading: string, pin: string) => {
    await look(heading, 'setup-14-pin-entry');
    for (const key of await person.findKeys(pin)) await page.getByTestId(`@pin/input/${key}`).click();
    await page.getByTestId('@pin/submit-button').click();
  };
  await look('Set a PIN', 'setup-13-pin');
  await click('Set PIN');
  await person.press();
  // The two entries differ in the last digit to reach the mismatch page. Trying again starts from
  // the beginning, with another press on the device and both entries.
  await enterPin('Set new PIN', '123');
  await enterPin('Repeat PIN', '124');
  await look('PIN mismatch', 'setup-15-mismatch');
  await click(/Try again/i);
  await person.press();
  await enterPin('Set new PIN', '123');
  await enterPin('Repeat PIN', '123');
  await page.getByRole('heading', { name: 'PIN set' }).waitFor();
  await click('Continue');

  await look('Activate Coins', 'setup-16-coins');
  await click(/custom blockchain backend/);
  await click(/^Tor/);
  // Brings the end of the page into view before it is checked.
  await page.getByRole('button', { name: 'Complete setup' }).scrollIntoViewIfNeeded();
  await checkPage(app, 'setup-17-advanced');
  await click('Complete setup');

  // The first click opens the text field and the second one submits it, after which the device
  // waits for a press.
  await click('Edit name');
  await page.getByRole('textbox').fill('Savings');
  await checkPage(app, 'setup-18-name');
  await click('Edit name');
  await person.press();
  await click('Change Homescreen');
  await checkPage(app, 'setup-19-final');
  await page.getByTestId('@homescreen/stars').click();
  await person.press();
  // The image reaches the device some time after the press, so its length is polled for up to 30
  // seconds.
  await expect.poll(() => device.homescreen(), { timeout: 30_000 }).toHaveLength(2048);
  await click('Access Orvel');
  await page.getByTestId('@passphrase-type/standard').click();
  await app.see('Your wallet is ready');
  await look('Savings', 'setup-20-dashboard');

  // The name and the finished setup must outlast a restart. Seeing the name first matters: on a
  // page still empty, the count of zero below would prove nothing.
  await app.restart();
  await app.see('Savings');
  expect(await app.page.getByText('Security check').count()).toBe(0);
}, 240_000);

test('a new Sorn skips backup and PIN, gets both later, and has its seed checked', async () => {
  app = await startApp({
    scene: 'empty',
    firstRun: true,
    devices: [{ firmware: 'none', seed: undefined, label: undefined, auto: false }],
  });
  const { page, device } = app;
  const person = personWith(device);

  // The order of the names is the order of the screens.
  for (const name of ['Confirm', 'Setup Vexlon', 'Install']) await click(name);
  await page.getByTestId('@firmware/done').waitFor();
  for (const name of ['Continue', 'Create new wallet', /Standard seed backup/]) await click(name);
  await person.press();
  await click('Skip Backup');
  await look('Do you really want', 'later-01-skip');
  await page.getByTestId('@onboarding/skip-button-confirm').click();
  await app.see('Set a PIN');
  // "Skip" opens the question and "Skip PIN" confirms it. As strings match exactly, the first
  // can't hit the second button.
  for (const name of ['Skip', 'Skip PIN', 'Complete setup', 'Change Homescreen']) await click(name);
  await checkPage(app, 'later-02-gallery');
  await page.getByTestId('@homescreen/moon').click();
  await person.press();
  await expect.poll(() => device.homescreen(), { timeout: 30_000 }).toMatch(/^51564843/);
  await click('Access Orvel');
  await checkPage(app, 'later-03-dashboard');

  await page.getByTestId('@passphrase-type/standard').click();
  await page.getByTestId('@dashboard/security-card/backup/button').click();
  await tickAll();
  await checkPage(app, 'later-04-backup');
  await page.getByTestId('@backup/start-button').click();
  // Waits until the device asks, so the page is checked in its writing state.
  await person.asked();
  await checkPage(app, 'later-05-writing');
  const words: string[] = [];
  // Keeps the words in the order shown, one for each press, because the seed check at the end
  // types them back.
  while (words.length < 12) words.push((await person.press()).reset_word!);
  await look('Wallet backup complete', 'later-06-done');
  await click('Skip PIN');
  await page.getByTestId('@dashboard/security-card/pin/button').click();
  await person.press();
  await person.type('1234');
  await person.type('1234');
  await app.see(/PIN changed/i);

  await page.getByTestId('@orvel/menu/settings-index').click();
  await page.getByTestId('@settings/menu/settings-device').click();
  await click(/Check backup|Check seed/i);
  await page.getByText('I understand that this only checks').click();
  await checkPage(app, 'later-07-check');
  await click('Start');
  await person.press();
  // The number of words comes before the words themselves, and equals the 12 collected above.
  await person.type('12');
  await person.asked();
  await checkPage(app, 'later-08-words');
  for (const word of words) await person.type(word);
  await person.press();
  await look('Your backup is correct', 'later-09-correct');
}, 240_000);
