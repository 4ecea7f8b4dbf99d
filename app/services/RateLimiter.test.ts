/*
 * Checks the limiter's order and spacing on a fake clock that starts at 0.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { type Priority, RateLimiter } from './RateLimiter.ts';

test('tasks start a second apart, those that can wait last, and at once after a rest', async () => {
  vi.useFakeTimers({ now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const limiter = new RateLimiter(1000);
  const starts: Record<string, number> = {};
  const run = (name: string, priority?: Priority) =>
    limiter.limit(async () => Object.assign(starts, { [name]: Date.now() }), priority);

  // Starts at once, as nothing came before it; its failure must not hold up the queue.
  const failing = expect(limiter.limit(() => Promise.reject(new Error('down')))).rejects.toThrow('down');
  void run('history', 2);
  void run('token', 1);
  void run('second');
  await vi.advanceTimersByTimeAsync(1500);
  void run('late');
  // History starts at 4000 and the pause after it ends at 5000, so 'rested' needn't wait at 7000.
  await vi.advanceTimersByTimeAsync(5500);
  await run('rested');
  await failing;
  expect(starts).toEqual({ second: 1000, late: 2000, token: 3000, history: 4000, rested: 7000 });
});
