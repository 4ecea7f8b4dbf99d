/*
 * Builds the app, starts it with a large scene and prints the long tasks that the browser reports
 * while the send form is used: typing an amount, importing recipients, then typing again. All
 * steps share one page and run in order, as the last measurement needs the rows that the import
 * left. The app is stopped even when a step throws.
 */
import { execFileSync } from 'node:child_process';
import { RECEIVERS } from '@orvel/simulator';
import { startApp } from '../../../scripts/e2e/startApp.ts';

/** The longest that the send form holds the page, with 6,000 unspent outputs and with 500 recipients. */
execFileSync('npm', ['run', 'build'], { stdio: 'ignore' });

const app = await startApp({ scene: 'large' });
const { page } = app;
const byId = (id: string) => page.locator(`[data-test="${id}"]`);

/**
 * The observer lives in the page and pushes into an array behind the handle, so jsonValue() reads
 * what has been gathered by then. Tasks from before this call aren't counted.
 */
const measure = async (name: string, act: () => Promise<unknown>) => {
  const observer = await page.evaluateHandle(() => {
    const tasks: number[] = [];
    new PerformanceObserver((list) =>
      tasks.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({ type: 'longtask' });
    return tasks;
  });
  await act();
  // Entries are delivered asynchronously, and work may go on after the act has resolved.
  await page.waitForTimeout(3000);
  console.log(`${name.padEnd(36)}tasks over 50 ms: ${(await observer.jsonValue()).join(', ') || 'none'}`);
};

/** With pauses that are long enough for composing. */
const type = async (text: string) => {
  await page.keyboard.press('Control+a');
  await page.keyboard.type(text, { delay: 600 });
  await byId('@send/review-button').and(page.locator(':enabled')).waitFor();
};

try {
  await byId('@orvel/menu/wallet-index').click();
  await byId('@account-menu/xrp/normal/0').waitFor();
  await byId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  await byId('@wallet/menu/wallet-send').click();
  await byId('outputs[0].address').fill(RECEIVERS.btc);
  await byId('outputs[0].amount').focus();
  await page.waitForTimeout(5000);
  await measure('typing, 6,000 unspent outputs', () => type('0.012345'));

  await byId('@send/header-dropdown').click();
  await page.getByText('Import recipients').click();
  // The 500 equal lines become outputs 0 to 499, hence the wait for the last index.
  const buffer = Buffer.from(`${RECEIVERS.btc},0.0001,BTC\n`.repeat(500));
  await measure('importing 500 recipients', async () => {
    byId('@dropzone/input').setInputFiles({ name: 'payments.csv', mimeType: 'text/csv', buffer });
    await byId('outputs[499].amount').waitFor({ state: 'attached' });
  });
  await byId('outputs[1].amount').focus();
  await page.waitForTimeout(3000);
  await measure('typing, with 500 recipients too', () => type('0.012345'));
} finally {
  await app.stop();
}
