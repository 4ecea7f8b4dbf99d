/*
 * Runs the app against simulated devices and follows a passphrase from the masked field to the
 * wallet it opens. Each test starts its own app into the shared `app` and drives it through
 * `createUser`; stopping is left to `afterEach`. The first test edits the field key by key, then
 * searches page, state and log for what was typed. The other two go through the confirmation that
 * an empty hidden wallet asks for, in the app and on the device.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SCENE_SEED } from '@orvel/simulator';
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync } from '@scure/bip39';
import { p2wpkh } from '@scure/btc-signer';
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../../scripts/e2e/createUser.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
// The errors are compared after the stop, so those recorded while the app shuts down count too.
afterEach(async () => {
  await app.stop();
  expect(app.errors).toEqual([]);
});

/**
 * The first receiving address of the first Bitcoin account, worked out apart from the app. A
 * passphrase that differs by one character gives another seed and another address, so the payment
 * would not be found.
 */
const deriveAddress = (passphrase: string) =>
  p2wpkh(
    HDKey.fromMasterSeed(mnemonicToSeedSync(SCENE_SEED, passphrase)).derive("m/84'/0'/0'/0/0").publicKey!,
  ).address;

test.each(['ilvar', 'sorn'] as const)(
  '%s: a masked passphrase is exactly what was typed, and is kept nowhere',
  async (model) => {
    const args = [
      '--log-level=debug',
      '--log-no-print',
      '--log-ui',
      '--log-write',
      '--log-file=log.txt',
      '--log-path=.',
    ];
    app = await startApp({ scene: 'empty', devices: [{ model, passphrase: true }], args });
    const user = createUser(app);
    const passphrase = 'zebré🦓cdquokka●Xcd';
    await app.world.pay('btc', deriveAddress(passphrase), '1234567');
    await app.world.mine('btc');

    const { keyboard } = app.page;
    const press = async (...keys: string[]) => {
      for (const key of keys) await keyboard.press(key);
    };
    const session = await app.page.context().newCDPSession(app.page);
    // Imitates a dead key: a composition shows the accent, then the finished letter replaces it,
    // so the field must end up with é and not ´é.
    const typeDeadKey = async () => {
      await session.send('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 });
      await keyboard.insertText('é');
    };
    const field = user.get('@passphrase/input');
    const whileShown = async (...keys: string[]) => {
      await user.get('@passphrase/show-toggle').click();
      await press(...keys);
      await user.get('@passphrase/show-toggle').click();
    };
    // Each row acts on the text, selection and clipboard that the row before left, so the order is
    // fixed. The cut made while shown puts `cd` on the clipboard for later pastes. In
    // `zebré😀🦓quokka●Xcd`, two steps left and Delete remove 😀, one step right passes 🦓, and
    // pasting `cd` gives `passphrase`. The Delete after the last copy shows that a selection made
    // while shown outlasts the masking.
    const steps: [act: () => Promise<void>, text: string][] = [
      [() => keyboard.type('zebabcd'), 'zebabcd'],
      // What is masked doesn't reach the clipboard.
      [() => press('Control+x', 'Control+a', 'Control+c', 'End', 'Control+v'), 'zebabcd'],
      [() => press('Shift+ArrowLeft', 'Shift+ArrowLeft', 'Control+x', 'Control+v'), 'zebab'],
      [() => keyboard.type('cd'), 'zebabcd'],
      [() => whileShown('Shift+ArrowLeft', 'Shift+ArrowLeft', 'Control+x'), 'zebab'],
      [() => keyboard.type('😀'), 'zebab😀'],
      [typeDeadKey, 'zebab😀é'],
      [() => press('Backspace', 'Backspace'), 'zebab'],
      [() => keyboard.type('quokka●y'), 'zebabquokka●y'],
      [() => press('Shift+ArrowLeft', 'X', 'Control+v'), 'zebabquokka●Xcd'],
      [
        () =>
          press(
            'Home',
            'ArrowRight',
            'ArrowRight',
            'ArrowRight',
            'Shift+ArrowRight',
            'Shift+ArrowRight',
            'r',
          ),
        'zebrquokka●Xcd',
      ],
      [() => keyboard.type('é😀🦓'), 'zebré😀🦓quokka●Xcd'],
      [() => press('ArrowLeft', 'ArrowLeft', 'Delete', 'ArrowRight', 'Control+v'), passphrase],
      [() => whileShown('Shift+Home', 'Control+c'), passphrase],
      [() => press('Delete'), 'quokka●Xcd'],
      [() => press('Control+v', 'x'), 'zebré🦓cdxquokka●Xcd'],
      [() => press('Backspace'), passphrase],
    ];
    await field.click();
    for (const [act, text] of steps) {
      await act();
      expect(await field.inputValue()).toBe(text);
    }
    expect(await field.evaluate((input) => getComputedStyle(input).color)).toBe('rgba(0, 0, 0, 0)');
    // Spreading counts code points: 🦓 is one dot, though it takes two units of `length`.
    expect(await user.get('@passphrase/dots').locator('span').count()).toBe([...passphrase].length);
    // Taken while the field still holds the passphrase. The edits above leave `quokka` whole, so
    // it is the part to look for.
    expect(await app.page.content()).not.toContain('quokka');
    await app.picture(`passphrase-${model}`);
    await press('Enter');

    await user.seeWallet('Hidden wallet #1');
    // The balance shows that the passphrase reached the device unchanged: the coins lie at the
    // address derived from it above.
    expect(await user.read(({ wallet }) => wallet.accounts[0]?.balance)).toBe('1234567');
    expect(await user.read((state) => JSON.stringify(state))).not.toContain('quokka');
    await app.quit();
    const log = readFileSync(join(app.home, 'log.txt'), 'utf8');
    // An empty log would pass the next check without proving anything.
    expect(log).not.toBe('');
    expect(log).not.toContain('quokka');
  },
);

test.each(['ilvar', 'sorn'] as const)(
  '%s: an empty hidden wallet is confirmed, opened twice, given up and mistyped',
  async (model) => {
    app = await startApp({ scene: 'empty', devices: [{ model, passphrase: true }] });
    const user = createUser(app);
    await user.get('@passphrase-type/standard').click();
    await user.seeWallet('Standard wallet');

    await user.addHiddenWallet();
    await user.enterPassphrase('one');
    await app.see('Confirm empty hidden wallet');
    // Not before the box is ticked.
    await user.enterPassphrase('other');
    await app.picture('passphrase-confirm');
    await user.confirmPassphrase('one');
    await user.seeWallet('Hidden wallet #1');

    await user.addHiddenWallet();
    await user.enterPassphrase('one');
    await app.see('Passphrase duplicated');
    await app.picture('passphrase-duplicate');
    await app.page.getByText('Try different passphrase').click();
    await user.enterPassphrase('one');
    await app.page.getByText('Continue to discovered wallet').click();
    await user.seeWallet('Hidden wallet #1');
    // The standard wallet and the hidden one: entering `one` again opened the known wallet instead
    // of adding a third entry.
    expect(await user.read(({ devices }) => devices.length)).toBe(2);

    await user.addHiddenWallet();
    await user.enterPassphrase('two');
    await app.see('Confirm empty hidden wallet');
    await app.page.getByRole('dialog').getByText('Try again').click();
    await app.see('Enter the passphrase of your Hidden wallet');
    await user.enterPassphrase('three');
    await user.confirmPassphrase('there');
    await user.get('@toast/auth-confirm-error').waitFor();
    await user.seeIdle();
    // `three` and `there` differ, so the third wallet stays unavailable; the given-up `two` has
    // left no entry.
    expect(await user.read(({ devices }) => devices.map(({ available }) => available))).toEqual([
      true,
      true,
      false,
    ]);
  },
);

test('a wallet whose passphrase was typed on the device is confirmed there', async () => {
  app = await startApp({ scene: 'empty', devices: [{ passphrase: true, auto: false }] });
  const user = createUser(app);
  await user.get('@passphrase/input').click();
  await user.get('@passphrase/enter-on-device-button').click();
  // The same passphrase is typed twice, first to open the wallet and then to confirm it.
  for (const heading of ['Enter passphrase on My wallet', 'Confirm empty Hidden wallet on']) {
    await app.see(heading);
    await user.seeDeviceWait('passphrase');
    await app.device.control('type', 'one');
  }
  await user.seeWallet('Hidden wallet #1');
  expect(await user.read(({ orvel }) => orvel.device?.available)).toBe(true);
});
