import { execFileSync } from 'node:child_process';
import { type AppOptions, startApp } from '../e2e/startApp.ts';

/** The program, built anew, and a way to print how long something takes and the longest that it holds the page. */
export const startMeasuring = async (options: AppOptions) => {
  execFileSync('npm', ['run', 'build'], { stdio: 'ignore' });
  const app = await startApp(options);
  const { page } = app;
  page.setDefaultTimeout(300_000);

  const measure = async (name: string, act: () => Promise<unknown>, { fromPageStart = false } = {}) => {
    // Another one after each restart.
    const { page } = app;
    const tasks = await page.evaluateHandle((buffered) => {
      const durations: number[] = [];
      new PerformanceObserver((list) =>
        durations.push(...list.getEntries().map(({ duration }) => duration)),
      ).observe({ type: 'longtask', buffered });
      return durations;
    }, fromPageStart);
    const now = () => page.evaluate(() => performance.now());
    const start = fromPageStart ? 0 : await now();
    await act();
    const time = Math.round((await now()) - start);
    await page.waitForTimeout(1500);
    const longest = Math.max(...(await tasks.jsonValue()));
    console.log(
      `${name.padEnd(34)}${`${time} ms`.padStart(9)}   longest task ${longest > 0 ? longest : 'below 50'} ms`,
    );
  };

  // A CSS selector: finding a text or a role among hundreds of buttons would itself hold the page.
  const find = (id: string) => app.page.locator(`[data-test="${id}"]`);
  return { app, page, measure, find };
};
