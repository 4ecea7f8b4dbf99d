/*
 * Builds the app, starts it with a large account and prints how long common actions take. Each
 * action runs through measure, which times it from outside and collects the page's long tasks from
 * inside. The steps build on one another: the account must be open before paging, and the exports
 * run with the last search still filled in.
 */
import { execFileSync } from 'node:child_process';
import { startApp } from '../../../scripts/e2e/startApp.ts';

/** How long each use of an account with 10,000 transactions takes, and the longest that it holds the page. */
execFileSync('npm', ['run', 'build'], { stdio: 'ignore' });

const app = await startApp({ scene: 'large' });
const { page } = app;
// Five minutes in milliseconds, so that a slow step gets measured and does not end as a timeout.
page.setDefaultTimeout(300_000);

const measure = async (name: string, act: () => Promise<unknown>) => {
  // The handle keeps the array alive in the page, where the observer goes on filling it; its
  // content is fetched only after the action.
  const observer = await page.evaluateHandle(() => {
    const tasks: number[] = [];
    new PerformanceObserver((list) =>
      tasks.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({ type: 'longtask' });
    return tasks;
  });
  const start = performance.now();
  await act();
  const time = Math.round(performance.now() - start);
  // Lets late entries reach the observer. The time has been taken already, so this second is not
  // part of it.
  await page.waitForTimeout(1000);
  // Browsers report tasks from 50 ms on. With none the maximum is -Infinity, which fails the test
  // for more than 0 and prints "below 50".
  const longest = Math.max(...(await observer.jsonValue()));
  console.log(
    `${name.padEnd(28)}${`${time} ms`.padStart(9)}   longest task ${longest > 0 ? longest : 'below 50'} ms`,
  );
};

// CSS selectors: finding a text or a role among hundreds of buttons would itself hold the page.
const click = (id: string) => page.locator(`[data-test="${id}"]`).click();
const search = page.locator('[data-test="@wallet/accounts/search-transactions"]');
const pages = page.locator('[data-test="@transactions/pagination"]');

try {
  // Another account is opened first and discovery awaited, so that the first measurement is not
  // mixed up with loading.
  await page.getByRole('button', { name: 'My accounts' }).click();
  await click('@account-menu/xrp/normal/0');
  await page.getByTestId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  await page.waitForTimeout(3000);

  await measure('open', async () => {
    await click('@account-menu/btc/normal/0');
    await pages.waitFor();
  });
  await measure('go to page 200', async () => {
    // The page has turned once the first article is no longer this one.
    const first = await page.locator('article').first().getAttribute('data-test');
    await pages.locator('div > button:nth-child(200)').click();
    await page.locator(`article:first-child:not([data-test="${first}"])`).first().waitFor();
  });
  await pages.scrollIntoViewIfNeeded();
  await app.picture('transactions-pages');
  await measure('search, loading all', async () => {
    await search.fill('> 0');
    await pages.locator('div > button:nth-child(320):last-child').waitFor();
  });
  // Waits for exactly 80 pages, which the 320 of the former search cannot satisfy.
  await measure('search again', async () => {
    await search.fill('no such thing | < 0');
    await pages.locator('div > button:nth-child(80):last-child').waitFor();
  });
  for (const type of ['csv', 'json', 'pdf']) {
    await measure(`export as ${type}`, async () => {
      await click('@wallet/accounts/export-transactions/dropdown');
      await click(`@wallet/accounts/export-transactions/${type}`);
      await app.see(new RegExp(`^Saved as .*${type}$`));
    });
  }
} finally {
  await app.stop();
}
