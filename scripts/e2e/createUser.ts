/*
 * Drives the app's wallet menu and its passphrase and PIN dialogs by test ids and visible names.
 * Where the screen doesn't tell whether work has ended, the steps poll the page's store instead.
 * addHiddenWallet ends with the passphrase dialog open, which enterPassphrase or confirmPassphrase
 * then answers.
 */
import { expect } from 'vitest';
import type { AppState } from '../../app/state/AppState.ts';
import { DiscoveryStatus } from '../../app/tables/ACTION_TYPES.ts';
import { readStore } from './pageStore.ts';
import type { StartedApp } from './startApp.ts';

/** What the end-to-end tests do at the prompts. */
export const createUser = (app: StartedApp) => {
  const get = (testId: string) => app.page.getByTestId(testId);
  const read = <Value>(select: (state: AppState) => Value) => readStore(app.page, select);

  // Context and locks go into one list, so a single held lock makes it longer than expected and
  // the poll goes on.
  const seeIdle = () =>
    expect
      .poll(() => read(({ modal, orvel }) => [modal.context, ...orvel.locks]), { timeout: 45_000 })
      .toEqual(['@modal/context-none']);

  const openWallets = async () => {
    await get('@menu/switch-device').getByTitle('Switch device').click();
    await get('@modal/switch-device').waitFor();
  };

  return {
    get,
    read,
    /** No dialog is open and no lock held. */
    seeIdle,
    openWallets,
    /** The selected wallet is open and all of its accounts are found. */
    async seeWallet(name: string) {
      await get('@menu/switch-device').getByText(name).waitFor();
      // This is sent to the page as text and can name nothing from out here, so DiscoveryStatus is
      // compared outside. Before the wallet has a discovery, the status is undefined and the poll
      // continues.
      const getStatus = ({ orvel, wallet }: AppState) =>
        wallet.discovery.find(({ deviceState }) => deviceState === orvel.device?.state)?.status;
      await expect.poll(() => read(getStatus), { timeout: 45_000 }).toBe(DiscoveryStatus.COMPLETED);
      await seeIdle();
    },
    async addHiddenWallet(label = 'My wallet') {
      await openWallets();
      await app.page.getByRole('region', { name: label }).getByRole('button', { name: /^Add/ }).click();
      await app.see('Enter the passphrase of your Hidden wallet');
    },
    async enterPassphrase(passphrase: string) {
      await get('@passphrase/input').fill(passphrase);
      await app.page.keyboard.press('Enter');
    },
    async confirmPassphrase(passphrase: string) {
      await get('@passphrase/confirm-checkbox').click();
      await get('@passphrase/input').fill(passphrase);
      await get('@passphrase/hidden/submit-button').click();
    },
    /** Presses the keys at which the device shows these digits. */
    async enterPin(pin: string, by: 'keyboard' | 'mouse' = 'keyboard') {
      // The prompt must stand first, because the matrix is read once and then used for the whole
      // PIN.
      await get('@pin/submit-button').getByText('Enter PIN').waitFor();
      const { matrix } = await app.device.state();
      for (const digit of pin) {
        // Positions count from 1: in a matrix that begins with 7, 3, 9, the digit 9 has index 2
        // and is entered with key 3.
        const position = matrix!.indexOf(digit) + 1;
        await (by === 'mouse'
          ? get(`@pin/input/${position}`).click()
          : app.page.keyboard.press(`Digit${position}`));
      }
      await (by === 'mouse' ? get('@pin/submit-button').click() : app.page.keyboard.press('Enter'));
    },
    seeDeviceWait: (act: string) => expect.poll(async () => (await app.device.state()).waits).toBe(act),
  };
};
