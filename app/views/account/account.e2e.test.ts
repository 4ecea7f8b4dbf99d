/*
 * Walks through the account screens of the started app in a single long test. It views a public
 * key, signs a message, adds a Bitcoin account, adds a token and finally switches on a coin. The
 * steps share one app and one page, so each starts from what the earlier ones left behind and
 * their order matters.
 */
import { SCENE_ACCOUNTS, TOKENS } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

/**
 * Kept outside the test so that afterEach can stop the app even when an expectation fails halfway.
 */
let app: StartedApp;
afterEach(() => app.stop());

test('an account is looked into and signs; another account, a token and a coin are added', async () => {
  app = await startApp();
  const { page } = app;
  const click = (id: string) => page.getByTestId(id).click();
  await page.getByRole('button', { name: 'My accounts' }).click();

  await click('@wallet/menu/wallet-details');
  await click('@wallets/details/show-xpub-button');
  await app.see(SCENE_ACCOUNTS.everyday.descriptor);
  // Closes the dialog with the key, so the picture shows the page behind it and the next click
  // isn't covered.
  await page.keyboard.press('Escape');
  await app.picture('account-details');

  await click('@wallet/menu/extra-dropdown');
  await click('@wallet/menu/wallet-sign-verify');
  await page.getByTestId('@sign-verify/message').fill('This address is mine.');
  await click('@sign-verify/sign-address/input');
  await app.picture('sign-choice');
  // The choice was left open for the picture; Enter picks from it by keyboard before the form is
  // submitted.
  await page.keyboard.press('Enter');
  await click('@sign-verify/submit');
  // The signature arrives some time after the click, so the field is polled until its text has 88
  // characters.
  await expect.poll(() => page.getByTestId('@sign-verify/signature').inputValue()).toHaveLength(88);
  await page.getByRole('button', { name: 'Reveal address' }).hover();
  await app.picture('sign');

  await click('@account-menu/add-account');
  // Without exact, the name would also match longer ones that contain "Bitcoin". The search stays
  // within the dialog, because the page behind it may have buttons of the same name.
  await page.getByRole('dialog').getByRole('button', { name: 'Bitcoin', exact: true }).click();
  await app.picture('add-account');
  await click('@add-account');
  await app.see('This account is empty');
  await app.see('Bitcoin #3');
  await app.picture('account-added');

  // The account is found by its number of tokens, so this relies on just one having 3. Adding one
  // more makes the 4 expected below.
  await page.getByRole('button', { name: '3 tokens' }).click();
  await app.see('USDT');
  await app.picture('tokens');
  await click('@wallet/menu/extra-dropdown');
  await click('@wallet/menu/wallet-add-token');
  // Filling the field starts the lookup. The later click on "Add token" waits for the button to
  // become enabled, so no explicit wait is needed.
  await page.getByTestId('@add-token/contract').fill(TOKENS.BTC.contract);
  await app.picture('add-token');
  await page.getByRole('dialog').getByRole('button', { name: 'Add token' }).click();
  await app.see('4 tokens');

  await click('@account-menu/add-account');
  await page.getByText('Activate more coins').click();
  await page.getByRole('button', { name: 'Litecoin' }).click();
  await app.picture('add-coin');
  await click('@add-account/enable-network');
  await app.see('Receive LTC');
  // Checked last, so that an error collected during any of the steps above fails the test.
  expect(app.errors).toEqual([]);
});
