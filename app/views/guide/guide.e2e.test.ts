/*
 * Runs the guide within the whole started app, next to the PIN dialog, the feedback server and the
 * tooltips that lead to articles. Each test puts its own app into the shared variable, and the
 * helpers read it when they are called, so startApp must have resolved before their use. After
 * each test the app is stopped, and an error it has collected fails the test even if every step
 * passed.
 */
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../../scripts/e2e/createUser.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
// Stopping comes first, so a failed expectation can't leave the app running.
afterEach(async () => {
  await app.stop();
  expect(app.errors).toEqual([]);
});

const button = (name: string) => app.page.getByRole('button', { name, exact: true });
/**
 * Level 2 is the article's title; the same words on a button or in a heading of another level
 * don't count.
 */
const seeArticle = (name: string) => app.page.getByRole('heading', { name, level: 2, exact: true }).waitFor();

test('beside the PIN dialog the keyboard serves both, and then feedback reaches the server', async () => {
  app = await startApp({ scene: 'empty', devices: [{ model: 'ilvar', pin: '1234' }] });
  const { get, enterPin, seeWallet } = createUser(app);
  const { keyboard } = app.page;
  // Gives the tag of the nearest guide panel or dialog around the focus: ASIDE for the panel, DIV
  // for the dialog, 'page' for an element outside both and 'nowhere' for the body.
  const getFocus = () =>
    app.page.evaluate(() => {
      const active = document.activeElement!;
      return active === document.body
        ? 'nowhere'
        : (active.closest('aside, [role=dialog]')?.tagName ?? 'page');
    });
  await get('@pin/submit-button').waitFor();
  await keyboard.press('F1');
  await get('@guide/search').waitFor();
  // Neither these digits nor Enter may reach the dialog.
  await keyboard.type('bip 342');
  await get('@guide/node/orvel-basics/accounts/bip-342.md').waitFor();
  await app.picture('guide-search');
  await get('@guide/node/orvel-basics/accounts/bip-342.md').press('Enter');
  await seeArticle('BIP 342');
  const visited = new Set<string>();
  // Enough steps to go through both regions. The set forgets order and repeats, as only the
  // regions reached matter.
  for (let i = 0; i < 25; i++) {
    await keyboard.press('Tab');
    visited.add(await getFocus());
  }
  // The focus may rest on the body when tabbing passes the end of the document, which is no fault.
  visited.delete('nowhere');
  // That 'page' is missing shows that the keyboard never reached what lies behind the dialog.
  expect([...visited].sort()).toEqual(['ASIDE', 'DIV']);
  // Tabbing may have ended in the guide, so the dialog gets the focus back before the PIN is
  // entered.
  await app.page.getByRole('dialog').focus();
  await enterPin('1234');
  await seeWallet('Standard wallet');

  await button('Orvel Basics').click();
  await app.picture('guide-category');
  await button('Back').click();
  await app.picture('guide-start');
  await get('@guide/button-feedback').click();
  await app.picture('guide-feedback');
  await get('@guide/feedback/bug').click();
  // The text travels in the query of the address, so it has characters that must be encoded there:
  // an ampersand, an equals sign, a percent sign, a hash, a line break and letters beyond ASCII.
  const description = 'Fees & "change" = 100%?\nŽluťoučký #1';
  await get('@guide/feedback/suggestion-form').fill(description);
  await app.picture('guide-bug');
  const { services } = app.world;
  // The fault is used up by one request: the second Submit gets through without its being cleared.
  await services.fault({ path: '/orvel/', fault: 'error' });
  await button('Submit').click();
  await app.see('A server error has occurred');
  // A failed delivery must leave the form open with the text still in it.
  expect(await get('@guide/feedback/suggestion-form').inputValue()).toBe(description);
  await button('Submit').click();
  await app.see('The message has been sent');

  await get('@guide/button-feedback').click();
  await get('@guide/feedback/suggestion').click();
  await get('@guide/feedback/suggestion/4').click();
  await get('@guide/feedback/suggestion-form').fill('Good');
  await app.page.getByText('Your basic system info').click();
  await app.picture('guide-suggestion');
  await button('Submit').click();
  await get('@guide/search').waitFor();

  const system = {
    platform: 'desktop',
    os: 'linux',
    user_agent: await app.page.evaluate(() => navigator.userAgent),
    orvel_version: expect.stringMatching(/^\d+\.\d+\.\d+$/),
    // Empty when built from an archive.
    orvel_revision: expect.stringMatching(/^([\da-f]{40})?$/),
    window_dimensions: await app.page.evaluate(() => `${innerWidth}x${innerHeight}`),
    device_type: '1',
    firmware_version: expect.stringMatching(/^1\.\d+\.\d+$/),
    firmware_revision: expect.stringMatching(/^[\da-f]+$/),
    firmware_type: 'regular',
  };
  // Expected twice, since the attempt that failed reached the server as well.
  const bug = ['/orvel/bugs/develop.log', { description, category: 'dashboard', ...system }];
  expect((await services.requests('/orvel/')).map(({ path, query }) => [path, query])).toEqual([
    bug,
    bug,
    ['/orvel/feedback/develop.log', { description: 'Good', rating: '4', ...system }],
  ]);
});

test('every tooltip with a light bulb opens its article', async () => {
  app = await startApp({ devices: [{ passphrase: true }] });
  const { get, seeWallet, openWallets } = createUser(app);
  // Moves the pointer to the corner and waits, so that a tooltip still open can't cover the next
  // label or be taken for the next tooltip.
  const leaveTooltip = async () => {
    await app.page.mouse.move(0, 0);
    await app.page.getByRole('tooltip').waitFor({ state: 'hidden' });
  };
  // Hovers over a label, presses the button in its tooltip and waits for the article. The search
  // is limited to the app and its dialogs, because an open article may contain the same words.
  const learn = async (label: string | RegExp, title: string) => {
    await leaveTooltip();
    await app.page
      .locator('[data-test="@app"], [role=dialog]')
      .getByText(label, { exact: true })
      .first()
      .hover();
    await get('@tooltip').getByRole('button').click();
    await seeArticle(title);
  };
  await learn('Hidden wallet', 'Passphrase');
  await app.picture('guide-dialog');
  await app.page.getByRole('dialog').getByText('Standard wallet', { exact: true }).click();
  await seeWallet('Standard wallet');

  await openWallets();
  await learn('Remember', 'Remember and Eject');
  await get('@modal/close-button').click();

  await get('@orvel/menu/wallet-index').click();
  await get('@app').getByRole('button', { name: 'Send', exact: true }).click();
  await learn('Add locktime', 'Locktime');
  await app.picture('guide-article');
  // A pattern, as the label may go on after these letters.
  await learn(/^RBF/, 'RBF (Replace by fee)');
  await get('@send/header-dropdown').click();
  await get('@send/header-dropdown/opreturn').click();
  await learn('OP_RETURN', 'OP_Return');
  await get('@send/header-dropdown').click();
  await app.page.getByText('Send raw transaction').click();
  await learn('Raw transaction', 'Send RAW');

  // The tooltip would take the Escape.
  await leaveTooltip();
  await app.page.keyboard.press('Escape');
  await get('@guide/panel').waitFor({ state: 'detached' });
});
