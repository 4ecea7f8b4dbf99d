import { createBareWindow, end, median } from '../testing/createBareWindow.ts';
import { startDesktop } from '../testing/startDesktop.ts';
import { startDisplay } from '../testing/startDisplay.ts';

/** The time from the start of the program until its page runs, beside a bare browser window with such a page. */
const ROUNDS = 7;
const display = await startDisplay();
const { startBare, close } = await createBareWindow(display);

const first = await startDesktop({ display });
await first.run(() => 1);
const startOurs = async () => {
  const desktop = await startDesktop({ display, folder: first.folder, args: [] });
  await desktop.run(() => 1);
  const time = desktop.getLoadTime();
  await desktop.stop();
  return time;
};
await end(first.process);
await startBare();

const ours: number[] = [];
const bare: number[] = [];
for (let round = 0; round < ROUNDS; round += 1) {
  ours.push(await startOurs());
  bare.push(await startBare());
}
const [a, b] = [median(ours), median(bare)];
console.log(
  `start of the window: ${a.toFixed(0)} ms, bare browser ${b.toFixed(0)} ms, ratio ${(a / b).toFixed(2)}`,
);

await first.stop();
close();
display.stop();
