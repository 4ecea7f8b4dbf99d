import { setTimeout as wait } from 'node:timers/promises';
import { createBareWindow, median } from '../../desktop/testing/createBareWindow.ts';
import { startApp } from '../e2e/startApp.ts';

/** The time from the start of the built program until the application is ready, and what its page has loaded by then. */
const ROUNDS = 7;
/** Nothing watches the bare window either. */
const UNWATCHED = 2000;
// Where it is set, as behind a company's proxy, Node spends 70 ms on certificates before it runs any program.
const app = await startApp({ env: { NODE_EXTRA_CA_CERTS: undefined } });
const { startBare, close } = await createBareWindow(app.display);
await app.quit();
await startBare();

const ours: number[] = [];
const bare: number[] = [];
let files: { name: string; bytes: number }[] = [];
for (let round = 0; round < ROUNDS; round += 1) {
  const startedAt = Date.now();
  await app.launch(() => wait(UNWATCHED));
  await app.page.getByTestId('@menu/switch-device').waitFor();
  const load = await app.page.evaluate(() => {
    const ready = performance.getEntriesByName('ready')[0]!.startTime;
    const pages = [window, frames[0]!];
    return {
      readyAt: performance.timeOrigin + ready,
      files: pages
        .flatMap((page) => page.performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter(({ name, startTime }) => name.startsWith(location.origin) && startTime < ready)
        .map(({ name, decodedBodySize }) => ({ name, bytes: decodedBodySize })),
    };
  });
  ours.push(load.readyAt - startedAt);
  files = load.files;
  await app.quit();
  bare.push(await startBare());
}

const [a, b] = [median(ours), median(bare)];
console.log(
  `start until ready: ${a.toFixed(0)} ms, bare browser ${b.toFixed(0)} ms, ratio ${(a / b).toFixed(2)} (at most 2)`,
);
for (const [part, isCore] of [
  ['page', false],
  ['device API core', true],
] as const) {
  const own = files.filter(({ name }) => name.includes('/static/connect/') === isCore);
  const bytes = own.reduce((sum, file) => sum + file.bytes, 0);
  console.log(`first load of the ${part}: ${(bytes / 1000).toFixed(0)} kB in ${own.length} files`);
}

close();
await app.stop();
