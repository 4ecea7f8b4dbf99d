/*
 * Walks through one large account in the order of a user: open it, jump to a late page, search
 * twice, export in three formats. The steps build on each other, since each starts from the page
 * that the one before left, and the exports run with the last search still in its field.
 */
import { startMeasuring } from './startMeasuring.ts';

/** How long each use of an account with 10,000 transactions takes, and the longest that it holds the page. */
const { app, page, measure, find } = await startMeasuring({ scene: 'large' });
const click = (id: string) => find(id).click();
const search = page.locator('[data-test="@wallet/accounts/search-transactions"]');
const pages = page.locator('[data-test="@transactions/pagination"]');

try {
  await page.getByRole('button', { name: 'My accounts' }).click();
  // Another account is opened first, and discovery awaited, so that the first measurement holds
  // only the opening of the large one.
  await click('@account-menu/xrp/normal/0');
  await page.getByTestId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  await page.waitForTimeout(3000);

  await measure('open', async () => {
    await click('@account-menu/btc/normal/0');
    await pages.waitFor();
  });
  await measure('go to page 200', async () => {
    // The first row's id is remembered because the old rows also match "article"; only a different
    // first row shows that the page has changed.
    const first = await page.locator('article').first().getAttribute('data-test');
    await pages.locator('div > button:nth-child(200)').click();
    await page.locator(`article:first-child:not([data-test="${first}"])`).first().waitFor();
  });
  await pages.scrollIntoViewIfNeeded();
  await app.picture('transactions-pages');
  await measure('search, loading all', async () => {
    await search.fill('> 0');
    // Matches only when the 320th button is also the last, so a list that is still growing or
    // shrinking doesn't end the wait early.
    await pages.locator('div > button:nth-child(320):last-child').waitFor();
  });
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
