/*
 * Times the start with a large wallet, then walks round four pages again and again and prints heap
 * size and DOM nodes between the walks. Numbers that keep rising from one weighing to the next
 * point to something left behind by a page change.
 */
import { startMeasuring } from './startMeasuring.ts';

/** The start with 10,000 transactions, and whether going from page to page leaves anything behind. */
const { app, page, measure, find } = await startMeasuring({ scene: 'large' });
const session = await page.context().newCDPSession(page);

const ROUND = [
  ['@orvel/menu/wallet-index', '@transactions/pagination'],
  ['@wallet/menu/wallet-send', 'outputs[0].address'],
  ['@orvel/menu/settings-index', '@settings/index'],
  ['@orvel/menu/orvel-index', '@dashboard/graph'],
] as const;

const changePages = async (count: number) => {
  for (let change = 0; change < count; change++) {
    const [control, shown] = ROUND[change % ROUND.length]!;
    // Playwright would keep what it has waited for.
    await page.evaluate((id) => document.querySelector<HTMLElement>(`[data-test="${id}"]`)!.click(), control);
    await page.waitForFunction((id) => !!document.querySelector(`[data-test="${id}"]`), shown);
  }
};

/**
 * Garbage is collected first, so that the heap figure counts what is still reachable and not what
 * merely awaits collection.
 */
const weigh = async () => {
  await page.waitForTimeout(2000);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  const { nodes } = await session.send('Memory.getDOMCounters');
  return `${(usedSize / 2 ** 20).toFixed(1)} MB, ${nodes} nodes`;
};

try {
  await measure('start to dashboard', () => find('@dashboard/graph').waitFor(), { fromPageStart: true });
  let changes = 0;
  // These counts are multiples of the four steps in ROUND, so each weighing, after 100, 300 and
  // 500 changes, finds the dashboard open.
  for (const count of [100, 200, 200]) {
    await changePages(count);
    changes += count;
    console.log(`after ${changes} changes of page: ${await weigh()}`);
  }
} finally {
  await app.stop();
}
