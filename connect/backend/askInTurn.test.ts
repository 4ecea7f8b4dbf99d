/*
 * Runs askInTurn with fake timers against a simulated line that answers one item after the other,
 * and checks that the answers keep the order of the items and come within a limit of simulated
 * seconds.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { askInTurn } from './askInTurn.ts';

const TIMEOUT = 20_000;

/** Answers one after the other, and fails whoever has waited too long. */
const createLine = (answersPerSecond: number) => {
  let isFreeAt = 0;
  return (item: number) =>
    new Promise<number>((resolve, reject) => {
      // Each answer is due one turn after the one before it, or after now if the line is idle: at
      // 25 a second, four asked together come after 90, 130, 170 and 210 ms.
      isFreeAt = Math.max(isFreeAt, Date.now()) + 1000 / answersPerSecond;
      const wait = 50 + isFreeAt - Date.now();
      if (wait > TIMEOUT) setTimeout(reject, TIMEOUT, new Error('Websocket timeout'));
      else setTimeout(resolve, wait, item * 2);
    });
};

test.each([
  ['a slow line is never asked for more than it can answer in time', 25, 45],
  ['nor one on which each takes seconds', 0.25, 4001],
  ['a fast one has no time to idle', 100_000, 0.5],
])('%s', async (_, answersPerSecond, seconds) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const start = Date.now();
  const items = Array.from({ length: 1000 }, (_, i) => i);
  const asking = askInTurn(items, createLine(answersPerSecond));
  const [answers] = await Promise.all([asking, vi.runAllTimersAsync()]);
  expect(answers).toEqual(items.map((item) => item * 2));
  expect(Date.now() - start).toBeLessThan(seconds * 1000);
});
