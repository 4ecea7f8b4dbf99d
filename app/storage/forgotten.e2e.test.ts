/*
 * Drives the whole application through a hidden wallet's life and then searches its data folder
 * for anything that the wallet has left there. Each case starts a fresh app, fills the hidden
 * wallet with a payment, a label, a search, a draft and a signature, unplugs the device and
 * forgets the wallet in its own way. What useHiddenWallet returns is the list of secrets for the
 * search.
 */
import type { Locator } from 'playwright';
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../scripts/e2e/createUser.ts';
import { countStored } from '../../scripts/e2e/pageStore.ts';
import { searchFolder } from '../../scripts/e2e/searchFolder.ts';
import { type StartedApp, startApp } from '../../scripts/e2e/startApp.ts';

/**
 * Set at the start of each case; the helpers and the table's functions read it only when they run.
 */
let app: StartedApp;
afterEach(() => app.stop());

const TYPED = {
  label: 'Hideaway by the lake',
  message: 'Nobody reads this message',
  search: 'the boat from Anna',
  amount: '0.00731984',
};

/** So long that no other file has it by chance. */
const BALANCE = '73198264015';

/** Opens a hidden wallet and leaves in it something of everything. Gives what no file may tell. */
const useHiddenWallet = async (isRemembered: boolean) => {
  const user = createUser(app);
  const { page } = app;
  await user.get('@passphrase-type/standard').click();
  await user.seeWallet('Standard wallet');
  await user.addHiddenWallet();
  await user.enterPassphrase('lake');
  await user.confirmPassphrase('lake');
  await user.seeWallet('Hidden wallet #1');
  // The standard wallet can have a Bitcoin account too, so the account is picked by the state of
  // the selected device, which is the hidden wallet by now.
  const account = await user.read(({ orvel, wallet }) => {
    const found = wallet.accounts.find(
      ({ deviceState, symbol }) => deviceState === orvel.device?.state && symbol === 'btc',
    )!;
    return { state: found.deviceState, xpub: found.descriptor, address: found.addresses!.unused[0]!.address };
  });
  // The payment goes to an unused address of the hidden wallet, so its balance and a transaction
  // become secrets as well.
  await app.world.pay('btc', account.address, BALANCE);
  await app.world.mine('btc');

  if (isRemembered) {
    await user.openWallets();
    await app.page
      .getByTestId(/wallet-on-index\/1$/)
      .getByRole('switch')
      .click();
    await page.keyboard.press('Escape');
  }
  await page.getByRole('button', { name: 'My accounts' }).click();
  await app.see('Received BTC');
  const label = page.getByTestId(/^@metadata\/accountLabel\//).first();
  await label.locator('button:enabled').press('Enter');
  await page.getByRole('button', { name: 'Local file system' }).click();
  // The keyboard types into whatever has the focus, so the input must have it first.
  await page.locator('[data-test="@metadata/input"]:focus').waitFor();
  await page.keyboard.type(TYPED.label);
  await page.keyboard.press('Enter');
  await label.getByText('Renamed').waitFor();

  await page.keyboard.press('Control+f');
  await user.get('@wallet/accounts/search-transactions').fill(TYPED.search);
  await user.get('@wallet/menu/wallet-send').click();
  await user.get('outputs[0].address').fill(account.address);
  await user.get('outputs[0].amount').fill(TYPED.amount);
  // The form is closed only when its draft exists; otherwise the typed amount might never have
  // been kept, and not finding it would prove nothing.
  await expect.poll(() => user.read(({ wallet }) => Object.keys(wallet.send.drafts).length)).toBe(1);
  await user.get('@wallet/menu/close-button').click();

  await user.get('@wallet/menu/extra-dropdown').click();
  await user.get('@wallet/menu/wallet-sign-verify').click();
  await user.get('@sign-verify/message').fill(TYPED.message);
  await user.get('@sign-verify/sign-address/input').click();
  await page.getByRole('option').first().click();
  await user.get('@sign-verify/submit').click();
  // The signature arrives some time after the click.
  await expect.poll(() => user.get('@sign-verify/signature').inputValue()).not.toBe('');
  const signature = await user.get('@sign-verify/signature').inputValue();
  return { ...TYPED, ...account, signature, balance: BALANCE };
};

/** The standard wallet has left with its device. */
const forgetWith = async (control: Locator) => {
  await createUser(app).openWallets();
  await control.click();
  // Counts the records in the database rather than what the screen shows, so the restart comes
  // after the removal is stored.
  await expect.poll(() => countStored(app.page, 'devices')).toBe(0);
  await app.restart();
};

// The ways to forget are functions because the table is built before any app has started.
test.each<[name: string, isRemembered: boolean, forget: () => Promise<void>]>([
  ['never remembered', false, () => app.restart()],
  ['ejected', true, () => forgetWith(app.page.getByTestId(/eject-button$/))],
  ['no longer remembered', true, () => forgetWith(app.page.getByRole('switch', { name: 'Remember' }))],
  [
    'reset with the application',
    true,
    async () => {
      // The reset restarts the application by itself, so the test follows that restart instead of
      // causing one.
      await app.page.getByTestId('@orvel/menu/settings-index').click();
      await app.page.getByRole('button', { name: 'Reset app' }).click();
      await app.followRestart();
    },
  ],
])('no file tells of a hidden wallet that was %s', { timeout: 240_000 }, async (_, isRemembered, forget) => {
  app = await startApp({ scene: 'empty', devices: [{ passphrase: true }] });
  const secrets = await useHiddenWallet(isRemembered);
  // Shows that the search does find a remembered wallet. Without this, an empty result at the end
  // could also come from a search that sees nothing.
  if (isRemembered) expect(searchFolder(app.dataFolder, secrets).join()).toContain('xpub in profile');
  await app.device.control('unplug');
  await forget();
  await expect.poll(() => createUser(app).read(({ orvel }) => orvel.storageLoaded)).toBe(true);
  // Polled, because old files may still be on their way out after the storage has loaded.
  await expect.poll(() => searchFolder(app.dataFolder, secrets)).toEqual([]);
});
