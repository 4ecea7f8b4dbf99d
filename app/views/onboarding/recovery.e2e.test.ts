/*
 * Recovers a known seed from end to end in three ways: words typed on the page, a key matrix, and
 * input on the device itself. The begin helper starts the app and returns the person who acts on
 * the device; goToCoins and findCoins then finish the setup and prove the recovery by finding a
 * received transaction. In the first two tests followQuestions links both sides, telling which
 * word the device wants next.
 */
import { type DeviceOptions, SCENE_SEED } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { checkPage } from '../../../scripts/e2e/checkPage.ts';
import { createUser } from '../../../scripts/e2e/createUser.ts';
import { type AppOptions, type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';
import { personWith } from '../../testing/person.ts';

/**
 * In seed order, so that a word position given by the device can index it.
 */
const WORDS = SCENE_SEED.split(' ');

let app: StartedApp;
afterEach(async () => {
  await app.stop();
  expect(app.errors).toEqual([]);
});

/**
 * Clicks the named buttons one after another, so a whole path through the screens fits in one
 * call.
 */
const click = async (...names: (string | RegExp)[]) => {
  for (const name of names)
    await app.page
      .getByRole('button', { name, exact: typeof name === 'string' })
      .last()
      .click();
};
const look = async (text: string, picture: string) => {
  await app.see(text);
  await checkPage(app, picture);
};

/**
 * Sets app, so it comes before any other helper. The fixed fields follow the spread and win over
 * the caller's: the device has no seed or label, whatever was passed.
 */
const begin = async (device: DeviceOptions, program?: AppOptions['program']) => {
  app = await startApp({
    program,
    firstRun: true,
    devices: [{ ...device, seed: undefined, label: undefined, auto: false }],
  });
  await click('Confirm', 'Setup Vexlon');
  return personWith(app.device);
};

/** The device asks for the words in an order of its own, among false ones. It shows each question before the page knows of it. */
const followQuestions = async () => {
  // Must run before the press that starts the questions, since the listener hears only later
  // messages. A counter, not a flag, keeps two messages apart if both arrive before the test
  // looks.
  const requests = await app.page.evaluateHandle(() => {
    const requests = { open: 0 };
    addEventListener('message', ({ data }) => {
      if (data?.type === 'ui-request_word') requests.open++;
    });
    return requests;
  });
  return async () => {
    // Waits for a question and uses it up: at 1 the expression yields 1, which ends the wait, and
    // leaves 0; at 0 it yields 0 and the wait goes on.
    await app.page.waitForFunction((requests) => requests.open && requests.open--, requests);
    const { recovery_fake_word, recovery_word_pos, keys } = await app.device.state();
    // A false word is taken as it is. Otherwise the position counts from 1, so position 3 gives
    // WORDS[2].
    return { word: recovery_fake_word ?? WORDS[recovery_word_pos! - 1]!, keys: keys ?? {} };
  };
};

/**
 * After a recovery there is no backup step; "Skip" opens the question about the PIN and "Skip PIN"
 * confirms it.
 */
const goToCoins = async () => {
  await look('Recovery completed', 'recovery-completed');
  await click('Continue', 'Skip', 'Skip PIN');
};

/**
 * A received transaction appears only if the recovered seed leads to the wallet with the coins, so
 * this checks the result and not just the success message.
 */
const findCoins = async () => {
  await click('Complete setup', 'Access Orvel');
  await app.page.getByTestId('@passphrase-type/standard').click();
  await createUser(app).seeWallet('Standard wallet');
  await app.page.getByTestId('@orvel/menu/wallet-index').click();
  await app.see(/^Received/);
};

test('an old Ilvar is updated, and recovered from typed words at the second try', async () => {
  const person = await begin({ model: 'ilvar', firmware: '1.9.0' });
  const { page, device } = app;
  await look('Skip', 'recovery-update');
  await click('Install');
  // The device has to leave and come back as a bootloader before the installation can go on.
  await device.control('unplug');
  await look('Hold one or both buttons', 'recovery-bootloader');
  await device.control('plug', 'bootloader');
  // Searched within the dialog, so that an Install button elsewhere on the page isn't hit.
  await page.getByRole('dialog').getByRole('button', { name: 'Install' }).click();
  await person.press();
  await look('Reconnect your Vexlon to start', 'recovery-installed');
  await device.control('unplug');
  await page.getByTestId('@firmware/reconnect-in-normal').waitFor();
  await device.control('plug');
  await page.getByTestId('@firmware/done').waitFor();
  await click('Continue', /Recover wallet/);

  await look('12 words', 'recovery-count');
  await click(/12 words/);
  await look('Select recovery method', 'recovery-method');
  await click(/Standard recovery/);
  await person.press();
  // The unplugging must happen while a word is being asked for, which this field shows. Plugging
  // in again ends in the failure page, and the retry begins at the word count.
  await page.getByRole('combobox').waitFor();
  await device.control('unplug');
  await app.see('Connect your Vexlon');
  await device.control('plug');
  await look('Recovery failed', 'recovery-failed');

  await click('Retry', /12 words/, /Standard recovery/);
  // Set up before the press, or the first question would be missed and the loop would wait forever
  // for it.
  const readQuestion = await followQuestions();
  await person.press();

  // 24 questions for a seed of 12 words: the false words make up the other half.
  for (let count = 0; count < 24; count++) {
    const { word } = await readQuestion();
    await page.getByRole('combobox').fill(word);
    if (count === 0) await checkPage(app, 'recovery-word');
    // The exact name avoids an option that merely contains the word.
    await page.getByRole('option', { name: word, exact: true }).click();
  }
  await goToCoins();
  await findCoins();

  await page.getByTestId('@orvel/menu/settings-index').click();
  await page.getByTestId('@settings/menu/settings-device').click();
  await click('Check backup');
  await page.getByText('I understand that this only checks').click();
  await click('Start', /12 words/, /Advanced recovery/);
  await person.press();
  await look('Spell each word', 'recovery-check');
}, 240_000);

test('an Ilvar is recovered by the key matrix, and finds its coins on the user’s own server', async () => {
  const person = await begin({ model: 'ilvar' }, 'real');
  const { page, world } = app;
  await click('Continue', /Recover wallet/, /12 words/, /Advanced recovery/);
  const readQuestion = await followQuestions();
  await person.press();

  // Each word takes four keys.
  for (let count = 0; count < 4 * WORDS.length; count++) {
    const { word, keys } = await readQuestion();
    // Each key carries the first entry of its range, so the right key is the one with the greatest
    // start not after the word. With starts "a", "f" and "m" and the word "grape", "a" and "f"
    // remain, and the descending sort puts "f" in front.
    const [key] = Object.entries(keys)
      .filter(([, first]) => first <= word)
      .sort(([, a], [, b]) => (a < b ? 1 : -1))[0]!;
    if (count === 0 || count === 3) await checkPage(app, `recovery-matrix-${count}`);
    // Counts 0, 3, 6 and so on use the number pad and the others click, so both kinds of input are
    // covered in one run.
    await (count % 3
      ? page.getByTestId(`@recovery/word-input-advanced/${key}`).click()
      : page.keyboard.press(`Numpad${key}`));
  }
  await goToCoins();

  await click(/custom blockchain backend/);
  const field = page.getByTestId('@settings/advance/url').first();
  const add = async (url: string) => {
    await field.fill(url);
    await field.press('Enter');
  };
  const url = `http://127.0.0.1:${world.chain.port}/btc`;
  // Gives the restore button something to remove, since it is shown only while a backend is
  // stored.
  await add('http://127.0.0.1:9/btc');
  await click(/Restore default/);
  await add('my node');
  await app.see('Invalid URL');
  // The first call stores the address and the second is refused as a duplicate, which leaves one
  // entry for findCoins to work with.
  await add(url);
  await add(url);
  await look('The backend is already added', 'recovery-server');
  await findCoins();
}, 240_000);

test('a Sorn goes on with its recovery after it was replugged, and after a restart of the program', async () => {
  const person = await begin({ model: 'sorn' });
  await click('Continue', /Recover wallet/);
  await look('Start recovery', 'recovery-sorn');
  await click('Start recovery');
  await person.press();
  // Stops after the word count and three words, so the device is unplugged in the middle of the
  // recovery.
  for (const text of ['12', ...WORDS.slice(0, 3)]) await person.type(text);
  await person.asked();
  await app.device.control('unplug');
  await look('Connect your Vexlon', 'recovery-unplugged');
  await app.device.control('plug');
  await person.asked();
  await look('Confirm on', 'recovery-resumed');

  // The device is replugged while the program is not running, so the program meets a recovery
  // already under way when it starts.
  await app.quit();
  await app.device.control('unplug');
  await app.device.control('plug');
  await app.launch();
  await app.see('Confirm on');
  // The replugged device begins again at the word count, so all words are typed, not just those
  // after the third.
  for (const text of ['12', ...WORDS]) await person.type(text);
  await goToCoins();
  await findCoins();
}, 240_000);
