/*
 * Takes two simulated devices through one long story: a standard and a hidden wallet on each,
 * switching between them, remembering some, and restarting the app with both devices unplugged.
 * Each part builds on the wallets that the part before left behind. After the restart the list has
 * to come from storage, so it shows what was remembered and not ejected.
 */
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../../scripts/e2e/createUser.ts';
import { countStored } from '../../../scripts/e2e/pageStore.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

/**
 * Eleven times `zoo` and one `wrong` make twelve words with a valid BIP39 checksum. Another seed
 * gives Safe wallets of its own, without the coins of Home.
 */
const OTHER_SEED = `${'zoo '.repeat(11)}wrong`;

let app: StartedApp;
afterEach(() => app.stop());

test('two devices with two wallets each: switch, remember, eject, restart', async () => {
  app = await startApp({
    devices: [
      { label: 'Home', passphrase: true },
      { label: 'Safe', model: 'ilvar', seed: OTHER_SEED, unplugged: true },
    ],
  });
  const user = createUser(app);
  const device = (name: string) => app.page.getByRole('region', { name });
  const row = (label: string, name: string) =>
    device(label)
      .getByTestId(/wallet-on-index\/\d$/)
      .filter({ hasText: name });
  // The label of the selected device, and whether an account of its open wallet has a balance.
  // Accounts are matched by `deviceState`, so coins of another wallet don't count.
  const getSelected = () =>
    user.read(({ orvel: { device }, wallet }) => [
      device?.label,
      wallet.accounts.some(({ deviceState, balance }) => deviceState === device?.state && balance !== '0'),
    ]);
  const addHidden = async (label: string) => {
    await user.addHiddenWallet(label);
    await user.enterPassphrase('secret');
    await user.confirmPassphrase('secret');
    await user.seeWallet('Hidden wallet #1');
  };

  await user.get('@passphrase-type/standard').click();
  await user.seeWallet('Standard wallet');
  await addHidden('Home');

  await app.devices[1]!.control('plug');
  await user.openWallets();
  await device('Safe').getByText('Add wallet').click();
  await user.seeWallet('Standard wallet');
  expect(await getSelected()).toEqual(['Safe', false]);
  // Its passphrase protection is turned on on the way.
  await addHidden('Safe');

  await user.openWallets();
  await row('Home', 'Standard wallet').getByText('Standard wallet').click();
  await user.seeWallet('Standard wallet');
  expect(await getSelected()).toEqual(['Home', true]);

  await user.openWallets();
  // Safe's standard wallet is left out, and Home's hidden one is ejected below although it was
  // switched on. That leaves one wallet per device for the restart.
  for (const wallet of [row('Home', 'Standard'), row('Home', 'Hidden'), row('Safe', 'Hidden')])
    await wallet.getByRole('switch').click();
  await app.picture('wallets');
  await row('Home', 'Hidden').getByRole('button', { name: 'Eject' }).click();
  await row('Home', 'Hidden').waitFor({ state: 'detached' });
  await app.page.keyboard.press('Escape');

  for (const { control } of app.devices) await control('unplug');
  await expect.poll(() => user.read(({ devices }) => devices.some(({ connected }) => connected))).toBe(false);
  // Quitting would cut off the writes that are still on their way.
  await expect.poll(() => countStored(app.page, 'devices')).toBe(2);
  await app.restart();
  await user.openWallets();
  // The `s` flag lets `.` run over the line breaks of `innerText`.
  await expect.poll(() => device('Home').innerText()).toMatch(/1 wallet.*Standard wallet/is);
  await expect.poll(() => device('Safe').innerText()).toMatch(/1 wallet.*Hidden wallet #1/is);
  await row('Home', 'Standard').getByText('Standard wallet').click();
  await user.seeWallet('Standard wallet');
  expect(await getSelected()).toEqual(['Home', true]);
  expect(app.errors).toEqual([]);
});
