/*
 * Measures how long the browser's main thread is blocked while the graph draws daily points, first
 * on the dashboard and then on an account page. The app is built before it starts, then each range
 * is clicked in turn and the longest task is printed. The app is stopped even if a step fails.
 */
import { execFileSync } from 'node:child_process';
import { startApp } from '../../../scripts/e2e/startApp.ts';

/** The longest that drawing four years of daily points holds the page. */
execFileSync('npm', ['run', 'build'], { stdio: 'ignore' });

const app = await startApp({ scene: 'daily' });
const { page } = app;
// Five minutes, so that a very slow drawing is measured instead of ending in a timeout.
page.setDefaultTimeout(300_000);
const find = (id: string) => page.locator(`[data-test="${id}"]`);

const measure = async (name: string, selector: string) => {
  // The observer must run before the click. The handle refers to the array inside the page, which
  // keeps filling until it is read below.
  const observer = await page.evaluateHandle(() => {
    const tasks: number[] = [];
    new PerformanceObserver((list) =>
      tasks.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({ type: 'longtask' });
    return tasks;
  });
  await page.locator(selector).click();
  await page.waitForTimeout(1000);
  await find('@graph/plot').waitFor();
  // Without entries, `Math.max()` gives -Infinity and the line says "below 50", since browsers
  // report long tasks only from 50 ms.
  const longest = Math.max(...(await observer.jsonValue()));
  const points = await find('@graph/point').count();
  console.log(`${name.padEnd(20)}${points} points, longest task ${longest > 0 ? longest : 'below 50'} ms`);
};

const measureRanges = async (place: string) => {
  for (const range of ['month', 'year', 'all'])
    await measure(`${place}, ${range}`, `[data-test="@graph/range/${range}"]`);
  await app.picture(`${place}-daily`);
};

try {
  await find('@dashboard/graph').waitFor();
  await page.waitForTimeout(3000);
  await measureRanges('dashboard');
  await measure('account, open', '[data-test="@dashboard/asset/btc"] > button');
  await measureRanges('account');
} finally {
  await app.stop();
}
