import axe from 'axe-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createUser } from '../../scripts/e2e/createUser.ts';
import { type StartedApp, startApp } from '../../scripts/e2e/startApp.ts';

/** A click on a test id, on a button by its name, or a key. */
type Step = `@${string}` | { button: string } | { key: string };

const LEAST_WINDOW = { width: 770, height: 700 };
const USUAL_WINDOW = { width: 1280, height: 800 };
const ESCAPE = { key: 'Escape' };
const MORE = '@wallet/menu/extra-dropdown';

/** Each stop goes on from the one before, and is reached when it shows the text. */
const STOPS: [name: string, steps: Step[], text: string | RegExp][] = [
  ['dashboard', [], 'Ethereum'],
  ['notifications', ['@orvel/menu/notifications-index'], 'All activity'],
  ['general settings', ['@orvel/menu/settings-index'], 'Color scheme'],
  ['log', [{ button: 'Show log' }], 'Export to file'],
  ['coins', [ESCAPE, '@settings/menu/settings-coins'], 'Testnet coins'],
  ['servers', ['@settings/wallet/network/btc/advance'], 'Block height'],
  ['device settings', [ESCAPE, '@settings/menu/settings-device'], 'Firmware version'],
  ['wipe', [{ button: 'Wipe memory' }], 'Before you wipe'],
  ['seed check', [ESCAPE, { button: 'Check backup' }], /recovery seed/i],
  ['firmware', [{ button: 'Cancel' }, { button: 'Up to date' }], /firmware/i],
  ['wallets', [ESCAPE, '@menu/switch-device'], 'Eject'],
  ['transactions', [ESCAPE, '@orvel/menu/wallet-index'], /^Received/],
  ['new account', ['@account-menu/add-account'], 'New Account'],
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
beforeAll(async () => {
  app = await startApp();
  await app.page.evaluate(axe.source);
});
afterAll(() => app.stop());

const take = (step: Step) => {
  const { page } = app;
  if (typeof step === 'string') return page.getByTestId(step).first().click();
  return 'key' in step
    ? page.keyboard.press(step.key)
    : page.getByRole('button', { name: step.button }).first().click();
};

const findFaults = () =>
  app.page.evaluate(async () => {
    // The palettes are given; their contrast is known and kept.
    const rules = { 'color-contrast': { enabled: false } };
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(
      { exclude: ['iframe', '[role=tooltip]'] },
      { rules },
    );
    const log = document.querySelector('[data-test="@log/content"]')?.textContent ?? '';
    // biome-ignore lint/performance/useDomNodeTextContent: only what is shown
    const text = document.body.innerText.replace(log, '');
    return [
      ...violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 160)}`)),
      ...(text.match(/\b(?:[A-Z]+_[A-Z_]{2,}|undefined|NaN)\b|\[object/g) ?? []),
      ...[...document.images]
        .filter((image) => image.complete && !image.naturalWidth)
        .map(({ src }) => `broken: ${src}`),
    ];
  });

const findSidewaysScrolling = () =>
  app.page.evaluate(() =>
    [
      document.documentElement,
      ...document.querySelectorAll<HTMLElement>('main, [role=dialog], [role=dialog] > *'),
    ]
      .filter(({ scrollWidth, offsetWidth }) => scrollWidth > offsetWidth + 1)
      .map(({ outerHTML }) => outerHTML.slice(0, 120)),
  );

test('every page is reached by clicking, and is in order', { timeout: 600_000 }, async () => {
  await createUser(app).seeWallet('Standard wallet');
  for (const [name, steps, text] of STOPS) {
    await app.page.setViewportSize(USUAL_WINDOW);
    for (const step of steps) await take(step);
    await app.see(text);
    await app.picture(`walk-${name.replaceAll(' ', '-')}`);
    await expect.poll(findFaults, { message: name }).toEqual([]);
    await app.page.setViewportSize(LEAST_WINDOW);
    await expect.poll(findSidewaysScrolling, { message: name }).toEqual([]);
    expect(app.errors, name).toEqual([]);
  }
});
