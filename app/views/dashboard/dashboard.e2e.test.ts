/*
 * Takes the demo to the dashboard in a real browser and follows it through the graph, the coins,
 * the total, the news and one account. The steps share one page and build on each other, so their
 * order matters.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startApp } from '../../../scripts/e2e/startApp.ts';

test('the demo ends on the dashboard with a total, three coins and a graph of 14 months', async () => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  const { page } = app;
  const points = page.getByTestId('@graph/point');

  await page.getByTestId('@dashboard/graph').waitFor();
  const assets = page.getByTestId(/^@dashboard\/asset\//);
  expect(await assets.count()).toBe(3);
  for (const asset of await assets.all()) await asset.getByTestId(/^@ticker\//).waitFor();
  // `nth` counts from zero, so this waits for the fourteenth point. Being in the DOM is enough; it
  // needn't be visible.
  await points.nth(13).waitFor({ state: 'attached' });
  // Fourteen months touch fifteen of the calendar on most days.
  expect(await points.count()).toBeOneOf([14, 15]);

  // "$1,234.50" becomes 1234.5. A coin without a "≈" value gives an empty text and so 0, which
  // fails the check below.
  const toNumber = (text = '') => Number(text.replace(/[^\d.]/g, ''));
  const coinValues = (await assets.allInnerTexts()).map((text) => toNumber(text.match(/≈\s*(\S+)/)?.[1]));
  expect(Math.min(...coinValues)).toBeGreaterThan(0);
  // Tokens count too.
  const total = page.getByTestId('@dashboard/total');
  // Polls because the total may still grow. The extra 1 keeps mere rounding from passing for the
  // value of tokens.
  await expect
    .poll(async () => toNumber(await total.innerText()), { timeout: 45_000 })
    .toBeGreaterThan(coinValues.reduce((a, b) => a + b) + 1);
  await app.picture('dashboard');

  await page.getByTestId('@dashboard/news/post/2').scrollIntoViewIfNeeded();
  await app.picture('dashboard-news');
  const older = page.getByTestId('@dashboard/news/show-older-news-button');
  await older.click();
  await page.getByTestId('@dashboard/news/post/5').waitFor();
  await older.click();
  await page.getByTestId('@dashboard/news/post/8').waitFor();
  expect(await older.count()).toBe(0);

  await page.getByTestId('@dashboard/asset/btc').getByRole('button').first().click();
  await page.getByTestId('@wallet/transactions/summary').getByTestId('@graph/plot').hover();
  await page.getByTestId('@graph/tooltip').getByText('Balance').waitFor();
  await app.picture('dashboard-account');
  // Checked last, so that errors from all the steps above count.
  expect(app.errors).toEqual([]);
});
