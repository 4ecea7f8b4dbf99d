/*
 * Walks through the application's pages by clicks and keys in one long session. Each stop names
 * its steps and the text that proves its arrival, and the page is then checked under the stop's
 * name. The stops build on each other: one that starts with Escape closes what the stop before it
 * left open, so moving or removing a stop can break those after it.
 */
import { afterAll, beforeAll, test } from 'vitest';
import { checkPage } from '../../scripts/e2e/checkPage.ts';
import { createUser } from '../../scripts/e2e/createUser.ts';
import { type StartedApp, startApp } from '../../scripts/e2e/startApp.ts';

/** A click on a test id, on a button by its name, or a key. */
type Step = `@${string}` | { button: string } | { key: string };

type Text = string | RegExp;

/**
 * Leads the steps of many stops, to close the dialog or panel that the stop before was about.
 */
const ESCAPE = { key: 'Escape' };
/**
 * Opens the menu that holds the item clicked in the next step.
 */
const MORE = '@wallet/menu/extra-dropdown';

/** Each stop goes on from the one before, and is reached when it shows the text. */
const STOPS: [name: string, steps: Step[], text: Text | { dialog: Text }][] = [
  ['dashboard', [], 'Ethereum'],
  ['notifications', ['@orvel/menu/notifications-index'], 'All activity'],
  ['general settings', ['@orvel/menu/settings-index'], 'Color scheme'],
  ['log', [{ button: 'Show log' }], 'Export to file'],
  ['coins', [ESCAPE, '@settings/menu/settings-coins'], 'Testnet coins'],
  ['servers', ['@settings/wallet/network/btc/advance'], { dialog: 'Block height' }],
  ['device settings', [ESCAPE, '@settings/menu/settings-device'], 'Firmware version'],
  ['wipe', [{ button: 'Wipe memory' }], 'Before you wipe'],
  ['seed check', [ESCAPE, { button: 'Check backup' }], { dialog: /recovery seed/i }],
  ['firmware', [{ button: 'Cancel' }, { button: 'Up to date' }], { dialog: /firmware/i }],
  ['wallets', [ESCAPE, '@menu/switch-device'], 'Eject'],
  ['transactions', [ESCAPE, '@orvel/menu/wallet-index'], /^Received/],
  ['new account', ['@account-menu/add-account'], { dialog: 'New Account' }],
  ['details', [ESCAPE, '@wallet/menu/wallet-details'], 'Account type'],
  ['receive', ['@wallet/menu/wallet-receive'], 'Fresh address'],
  ['send', ['@account-menu/btc/normal/0', '@wallet/menu/wallet-send'], 'Add recipient'],
  ['sign', ['@account-menu/btc/normal/0', MORE, '@wallet/menu/wallet-sign-verify'], 'Signature'],
  ['buy', ['@account-menu/btc/normal/0', '@wallet/menu/wallet-coinmarket-buy'], /offers/],
  ['sell', ['@trade/tab/wallet-coinmarket-sell'], /offers/],
  ['exchange', ['@trade/tab/wallet-coinmarket-exchange'], /offers/],
  ['spend', ['@trade/tab/wallet-coinmarket-spend'], 'Spend content'],
  ['ethereum', ['@account-menu/eth/normal/0'], /^Received/],
  ['tokens', ['@wallet/menu/wallet-tokens'], /USDT/i],
  ['new token', [MORE, '@wallet/menu/wallet-add-token'], 'ERC20 token address'],
  ['send ether', [ESCAPE, '@wallet/menu/wallet-send'], 'Add data'],
  ['guide', [{ key: 'F1' }], /feedback/i],
  ['xrp', ['@account-menu/xrp/normal/0'], /^Received/],
  ['send xrp', ['@wallet/menu/wallet-send'], /destination tag/i],
];

let app: StartedApp;
// Started once for the whole walk, as the stops depend on the state that the earlier ones leave.
beforeAll(async () => {
  app = await startApp({ isOldBrowser: true });
});
afterAll(() => app.stop());

/**
 * A string is a test id, and an object is told apart by whether it has a key. Where several
 * elements fit, the first is clicked.
 */
const take = (step: Step) => {
  const { page } = app;
  if (typeof step === 'string') return page.getByTestId(step).first().click();
  return 'key' in step
    ? page.keyboard.press(step.key)
    : page.getByRole('button', { name: step.button }).first().click();
};

test('every page is reached by clicking, and is in order', { timeout: 600_000 }, async () => {
  // The steps click without waiting for the wallet, so it has to be there before the first stop.
  await createUser(app).seeWallet('Standard wallet');
  for (const [name, steps, text] of STOPS) {
    // One after another, since a step may open what the next one clicks.
    for (const step of steps) await take(step);
    // A tooltip that came under the pointer would take the next Escape.
    await app.page.mouse.move(0, 0);
    // A pattern is an object too, so the type alone doesn't tell; only the dialog form has that
    // property. Its text must be inside a dialog, as the page behind could show the same words.
    if (typeof text === 'object' && 'dialog' in text)
      await app.page.getByRole('dialog').getByText(text.dialog).first().waitFor();
    else await app.see(text);
    // Spaces become hyphens: 'new account' is checked as 'walk-new-account'.
    await checkPage(app, `walk-${name.replaceAll(' ', '-')}`);
  }
});
