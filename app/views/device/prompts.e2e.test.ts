/*
 * Checks how the app handles the PIN and passphrase prompts of simulated devices: wrong entries,
 * new PINs that differ when repeated, and a device unplugged while a prompt is open. Where a
 * device has `auto: false`, the test itself types or presses on it, once the device is waiting for
 * that. A PIN change starts from the `pin-mismatch` dialog, which is put up by a dispatch into the
 * page's store.
 */
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../../scripts/e2e/createUser.ts';
import { dispatchInPage } from '../../../scripts/e2e/pageStore.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';
import { openModal } from '../../actions/modal/modalActions.ts';

let app: StartedApp;
afterEach(async () => {
  await app.stop();
  expect(app.errors).toEqual([]);
});

test('ilvar: a wrong PIN, the right one, and a new one that does not match', async () => {
  app = await startApp({ scene: 'empty', devices: [{ model: 'ilvar', pin: '1234' }] });
  const user = createUser(app);
  await user.enterPin('1243');
  await app.see('Entered wrong PIN');
  await app.picture('pin-again');
  await user.enterPin('1234', 'mouse');
  await user.seeWallet('Standard wallet');

  await dispatchInPage(app.page, openModal({ type: 'pin-mismatch' }));
  // The first round repeats `589` as `598`, which brings back the mismatch dialog that the second
  // round clicks away; there both entries agree and the PIN is changed. Each round enters the old
  // PIN first.
  for (const again of ['598', '589']) {
    await user.get('@pin-mismatch/try-again-button').click();
    for (const pin of ['1234', '589', again]) await user.enterPin(pin);
  }
  await user.get('@toast/pin-changed').waitFor();
  await user.seeIdle();
});

test('sorn: the PIN is typed on the device, and a new one that does not match is asked for again', async () => {
  app = await startApp({ scene: 'empty', devices: [{ pin: '1234', auto: false }] });
  const user = createUser(app);
  const type = async (...pins: string[]) => {
    for (const pin of pins) {
      await user.seeDeviceWait('pin');
      await app.see('Follow the instructions');
      await app.device.control('type', pin);
    }
  };
  // `1243` is refused, so the device has to ask a second time before `1234` is typed.
  await type('1243', '1234');
  await user.seeWallet('Standard wallet');

  await dispatchInPage(app.page, openModal({ type: 'pin-mismatch' }));
  await user.get('@pin-mismatch/try-again-button').click();
  await user.seeDeviceWait('press');
  await app.device.control('press');
  await type('1234', '589', '598');
  await app.see('PIN mismatch!');
  await app.picture('pin-mismatch');
});

test.each(['ilvar', 'sorn'] as const)(
  '%s: unplugging at a prompt leaves no dialog and no lock',
  async (model) => {
    app = await startApp({ scene: 'empty', devices: [{ model, pin: '1', passphrase: true, auto: false }] });
    const user = createUser(app);
    const unlock = async () => {
      if (model === 'ilvar') return user.enterPin('1');
      await user.seeDeviceWait('pin');
      await app.device.control('type', '1');
    };
    const onDevice = async () => {
      await user.get('@passphrase/input').click();
      await user.get('@passphrase/enter-on-device-button').click();
    };
    const changePin = async () => {
      await user.get('@passphrase-type/standard').click();
      await user.seeWallet('Standard wallet');
      await dispatchInPage(app.page, openModal({ type: 'pin-mismatch' }));
      await user.get('@pin-mismatch/try-again-button').click();
    };
    // Each row names the text of a prompt and the steps that lead to it from a locked device that
    // has just been plugged in. The first row needs no steps, as the PIN is what such a device
    // asks for first.
    const prompts: [text: string, ...steps: (() => Promise<void>)[]][] = [
      [model === 'ilvar' ? 'Enter PIN' : 'Follow the instructions'],
      ['Select wallet type', unlock],
      ['Confirm empty hidden wallet', unlock, () => user.enterPassphrase('one')],
      ['Follow the instructions', unlock, changePin],
    ];
    if (model === 'sorn') prompts.push(['Enter passphrase on My wallet', unlock, onDevice]);

    for (const [text, ...steps] of prompts) {
      for (const step of steps) await step();
      await app.see(text);
      await app.device.control('unplug');
      await app.see('Connect your Vexlon');
      await user.seeIdle();
      expect(await app.page.getByRole('dialog').count(), text).toBe(0);
      // Plugged in again, the device is locked, which is where the steps of the next row begin.
      await app.device.control('plug');
    }
  },
);
