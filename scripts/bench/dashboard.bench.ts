/*
 * Times how long the graph takes to appear again after a click on each range, first on the
 * dashboard and then in the account. The account's ranges come last because the click on the
 * asset's button has to open it first.
 */
import { startMeasuring } from './startMeasuring.ts';

/** Drawing four years of daily points. */
const { app, page, measure, find } = await startMeasuring({ scene: 'daily' });

const draw = (name: string, control: ReturnType<typeof find>) =>
  measure(name, async () => {
    await control.click();
    await find('@graph/plot').waitFor();
  });

const drawRanges = async (place: string) => {
  for (const range of ['month', 'year', 'all'])
    await draw(`${place}, ${range}`, find(`@graph/range/${range}`));
};

try {
  await find('@dashboard/graph').waitFor();
  await page.waitForTimeout(3000);
  await drawRanges('dashboard');
  await draw('account, open', find('@dashboard/asset/btc').locator('> button'));
  await drawRanges('account');
} finally {
  await app.stop();
}
