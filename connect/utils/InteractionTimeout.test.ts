/*
 * Runs the timeout on a fake clock and checks when its callback fires: by default, after the
 * instance's own time or after the time given to `start`. A second test checks that a restart and
 * a stop cancel what was pending.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { InteractionTimeout } from './index.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['not at all by default', new InteractionTimeout(), undefined, Number.POSITIVE_INFINITY],
  ['after its own time', new InteractionTimeout(7), undefined, 7],
  ['after the time given', new InteractionTimeout(7), 5, 5],
])('the timer ends %s', (_, timer, seconds, expected) => {
  const ended = vi.fn();
  timer.start(ended, seconds);
  // Moves to 1 ms before the end, 6999 ms for 7 seconds. The infinite case is capped at 1000
  // seconds, by when nothing may have fired.
  vi.advanceTimersByTime(Math.min(expected, 1000) * 1000 - 1);
  expect(ended).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(ended).toHaveBeenCalledTimes(expected < 1000 ? 1 : 0);
});

test('the timer starts anew or stops', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  const timer = new InteractionTimeout(5);
  timer.start(first);
  vi.advanceTimersByTime(4000);
  timer.start(second);
  // Now 8 s after the first start: its callback would have fired at 5 s had the restart not
  // cancelled it.
  vi.advanceTimersByTime(4000);
  timer.stop();
  vi.advanceTimersByTime(9000);
  expect(first).not.toHaveBeenCalled();
  expect(second).not.toHaveBeenCalled();
});
