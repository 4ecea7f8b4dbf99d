/*
 * Drives the whole history view through one long scene: it waits until accounts are discovered,
 * mines a block so that the pending payment confirms, opens its detail, searches, exports in three
 * formats and then visits two other accounts. The steps share one running app and build on each
 * other, so their order matters. The error list is checked at the very end and so covers the
 * complete run.
 */
import { copyFileSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SCENE_ACCOUNTS } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

/** Reads the file from where the toast says that it went. */
const exportAs = async (type: string) => {
  await app.page.getByTestId('@wallet/accounts/export-transactions/dropdown').click();
  await app.page.getByTestId(`@wallet/accounts/export-transactions/${type}`).click();
  const toast = await app.page.getByText(new RegExp(`^Saved as .*\\.${type}$`)).textContent();
  const path = toast!.replace('Saved as ', '');
  if (process.env.VITE_PICTURES)
    copyFileSync(path, join(import.meta.dirname, `../../../test-results/screens/export.${type}`));
  // Latin-1 turns each byte into one character, so the binary PDF can be matched by a regular
  // expression like the text formats.
  return readFileSync(path, 'latin1');
};

test('a history is read, searched and exported while its last payment confirms', async () => {
  app = await startApp();
  const { page } = app;
  const rows = page.getByRole('article');
  await page.getByRole('button', { name: 'My accounts' }).click();
  await app.see('Receiving BTC');
  await page.getByTestId('@account-menu/xrp/normal/0').waitFor();
  await page.getByTestId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  await app.picture('transactions');

  await app.world.mine('btc');
  await page.getByTestId('@transactions/group/pending').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Received BTC' }).first().click();
  await app.see('1x');
  await app.picture('transaction-detail');
  await page.keyboard.press('Escape');

  // The oldest payment stands on the second page, which nobody has opened.
  await page.keyboard.press('Control+f');
  // The two conditions are joined by "|", and exactly two rows must remain: one for each side.
  await page.keyboard.type('= 0.01248113 | < -0.04');
  await expect
    .poll(() => rows.allTextContents())
    .toMatchObject([expect.stringContaining('Bitcoin #2'), expect.stringContaining('0.01248113')]);
  await app.picture('transactions-search');

  const { transactions } = JSON.parse(await exportAs('json'));
  expect(transactions.at(-1)).toMatchObject({
    amount: '0.01248113',
    descriptor: SCENE_ACCOUNTS.everyday.descriptor,
  });
  // One line for the column names plus one for each payment. A line break at the end would add an
  // empty piece and fail this.
  expect((await exportAs('csv')).split('\n')).toHaveLength(transactions.length + 1);
  // The "s" flag lets the dots run across line breaks, from the header to the end mark.
  expect(await exportAs('pdf')).toMatch(/^%PDF-.*\/Subtype \/Image.*%%EOF\s*$/s);
  await app.picture('transactions-exported');

  await page.getByTestId('@account-menu/eth/normal/0').click();
  await app.see('Received USDT');
  await app.picture('transactions-ethereum');
  await page.getByTestId('@account-menu/xrp/normal/0').click();
  await app.see('Sent XRP');
  expect(app.errors).toEqual([]);
});
