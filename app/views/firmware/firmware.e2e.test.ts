/*
 * Walks the app's firmware screens with a device that the tests themselves plug, unplug and answer
 * for. Each test assigns its own app to the shared `app`, which the helpers and the teardown read,
 * so startApp has to come before any of them. The first three tests go from the offer or a chosen
 * file through the seed check and bootloader mode to the done screen. The last two run the real
 * program and expect that no firmware is found or fetched.
 */
import { readFileSync } from 'node:fs';
import { afterEach, expect, test } from 'vitest';
import { checkPage } from '../../../scripts/e2e/checkPage.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';
import { personWith } from '../../testing/person.ts';

let app: StartedApp;
// Runs after a failed test too. The app is stopped before its errors are compared, so a recorded
// error fails the test without leaving the app running.
afterEach(async () => {
  await app.stop();
  expect(app.errors).toEqual([]);
});

/**
 * The exact name keeps longer button names out. Playwright refuses to click when several elements
 * match, so last() settles on the one latest in the document.
 */
const click = (name: string) =>
  app.page.getByTestId('@firmware').getByRole('button', { name, exact: true }).last().click();
const look = async (text: string, picture: string) => {
  await app.see(text);
  await checkPage(app, picture);
};
/**
 * Each click is awaited because its target may appear only after the one before. Playwright waits
 * for a target by itself, so no pauses are needed.
 */
const openUpdate = async () => {
  for (const id of [
    '@orvel/menu/settings-index',
    '@settings/menu/settings-device',
    '@settings/device/update-button',
  ]) {
    await app.page.getByTestId(id).click();
  }
};
/**
 * The text is looked for first because isDisabled reads the state once and does not wait. The
 * button has to be disabled until the user has claimed to have the seed.
 */
const passSeedCheck = async () => {
  await look('Do you have your seed?', 'firmware-02-seed');
  expect(await app.page.getByTestId('@firmware/continue-button').isDisabled()).toBe(true);
  await app.page.getByText('Yes, I do!').click();
  await click('Continue');
};

test('an Ilvar that restarts itself is updated, after a refusal on the device', async () => {
  app = await startApp({
    scene: 'empty',
    devices: [{ model: 'ilvar', firmware: '1.10.0', auto: false, fingerprint: true }],
  });
  const person = personWith(app.device);
  await openUpdate();

  await look('New firmware is ready', 'firmware-01-offer');
  await click('Install');
  await passSeedCheck();
  // Refusing the restart leads to the manual instructions. Closing them and calling openUpdate
  // again begins a second attempt, which has to pass the seed check anew.
  await person.refuse();
  await look('Reconnect your Vexlon in bootloader mode', 'firmware-04-manual');
  await click('Close');

  await openUpdate();
  await click('Install');
  await passSeedCheck();
  await look('Restart your Vexlon in bootloader mode', 'firmware-03-reboot');
  // Three presses follow, for the restart, the installation and the fingerprint. Each comes after
  // its screen has been seen, so that it answers the right question.
  await person.press();
  await look('Your Vexlon is in bootloader mode', 'firmware-05-bootloader');
  await click('Install');
  await look('Confirm on', 'firmware-06-confirm');
  await person.press();
  await look('Check fingerprint', 'firmware-07-fingerprint');
  await person.press();
  await app.page.getByTestId('@firmware/done').waitFor();
  await checkPage(app, 'firmware-08-done');
  await click('Close');
  await app.see('1.10.4');
}, 180_000);

// The version is part of each picture's name, which keeps the two rows apart:
// firmware-1.7.1-1-unplugged and firmware-2.3.1-1-unplugged.
test.each([
  ['ilvar', '1.7.1', 'Hold both buttons', '1.10.4'],
  ['sorn', '2.3.1', 'Swipe your finger', '2.4.3'],
] as const)(
  '%s %s is replugged for its update, and keeps its wallet',
  { timeout: 180_000 },
  async (model, firmware, instruction, version) => {
    app = await startApp({ devices: [{ model, firmware }] });
    const { page, device } = app;
    await openUpdate();
    await click('Install');
    await passSeedCheck();
    await device.control('unplug');
    await look(instruction, `firmware-${firmware}-1-unplugged`);
    await device.control('plug', 'bootloader');
    await click('Install');
    // Only the ilvar row is replugged a second time, now without bootloader mode. The sorn row
    // goes straight to the done screen and has no pictures 2 and 3.
    if (model === 'ilvar') {
      await look('Reconnect your Vexlon', `firmware-${firmware}-2-reconnect`);
      await device.control('unplug');
      await page.getByTestId('@firmware/reconnect-in-normal').waitFor();
      await checkPage(app, `firmware-${firmware}-3-away`);
      await device.control('plug');
    }
    await page.getByTestId('@firmware/done').waitFor();
    await checkPage(app, `firmware-${firmware}-4-done`);
    await click('Close');
    await app.see(version);
    await page.getByTestId('@orvel/menu/wallet-index').click();
    await app.see(/^Received/);
  },
);

test('a Sorn takes an image of the user’s own, but no other file', async () => {
  app = await startApp({ scene: 'empty', devices: [{ auto: false, fingerprint: true }] });
  const { page, device } = app;
  const person = personWith(device);
  // Resolved against this module, so the working directory does not matter.
  const image = (name: string) =>
    readFileSync(new URL(`../../../simulator/services/firmware/${name}`, import.meta.url));
  const choose = (name: string, buffer: Buffer) =>
    page.getByTestId('@dropzone/input').setInputFiles({ name, buffer, mimeType: 'application/octet-stream' });
  const install = page.getByTestId('@firmware/custom-install-button');
  const own = image('2/brenik-2.3.1.bin');
  // Readiness is awaited before the address changes. pushState fires no popstate of its own, so
  // the script below dispatches one.
  await app.see('Your wallet is ready');
  // No button leads there.
  await page.evaluate(
    `history.pushState(null, '', '/firmware-custom'); dispatchEvent(new PopStateEvent('popstate'))`,
  );

  // Each file fails for one reason: the first has good bytes under a wrong extension, the second a
  // good extension over plain text, the third a real image from another model's folder.
  const refused = [
    ['notes.txt', own, /file type/i],
    ['notes.bin', Buffer.from('Dear diary'), 'Unrecognized firmware image type'],
    ['other.bin', image('1/brenik-1.10.4.bin'), 'Firmware does not match your device'],
  ] as const;
  // A good file comes first in each round, and the trial click checks that the button is enabled
  // without pressing it. Otherwise the button could still be disabled from the round before.
  for (const [name, buffer, reason] of refused) {
    await choose('own.bin', own);
    await install.click({ trial: true });
    await choose(name, buffer);
    await app.see(reason);
    expect(await install.isDisabled()).toBe(true);
  }
  await checkPage(app, 'firmware-09-custom');

  await choose('own.bin', own);
  await install.click();
  await passSeedCheck();
  await device.control('unplug');
  await look('Swipe your finger', 'firmware-10-swipe');
  await device.control('plug', 'bootloader');
  await click('Install');
  await person.press();
  await look('the maker of this firmware', 'firmware-11-own-fingerprint');
  await person.press();
  await page.getByTestId('@firmware/done').waitFor();
  await click('Close');
  await openUpdate();
  await app.see('2.3.1');
}, 180_000);

test('without the makers’ server the real program offers a wallet no firmware', async () => {
  app = await startApp({ program: 'real', devices: [{ firmware: '2.3.1' }] });
  await app.passWelcome();
  await openUpdate();
  await look('Orvel found no firmware', 'firmware-12-none-found');
  // count() does not wait, so the message above has to be seen first.
  expect(await app.page.getByRole('button', { name: 'Install' }).count()).toBe(0);
});

test('without the makers’ server an empty device is left alone, and its user told so', async () => {
  app = await startApp({
    program: 'real',
    devices: [{ firmware: 'none', seed: undefined, label: undefined }],
  });
  const { page } = app;
  // The core tells of progress as soon as the device has erased what it had.
  const progress = await page.evaluateHandle(() => {
    // The handle refers to this very object in the page, so the count read at the end includes
    // messages that came after the handle was made. The listener has to be in place before the
    // first click.
    const seen = { count: 0 };
    addEventListener('message', ({ data }) => {
      if (data?.type === 'ui-firmware-progress') seen.count++;
    });
    return seen;
  });
  for (const name of ['Confirm', 'Setup Vexlon', 'Install']) await page.getByRole('button', { name }).click();
  await look('Failed to download firmware', 'firmware-13-none-fetched');
  await page.getByRole('button', { name: 'Retry' }).click();
  await app.see('Failed to download firmware');
  // Still zero after the first attempt and the retry, so neither got as far as erasing the device.
  expect(await progress.jsonValue()).toEqual({ count: 0 });
});
