import { expect, onTestFinished, test, vi } from 'vitest';
import { RateLimiter } from './RateLimiter.ts';

test('tasks start a second apart, those in the background last, and at once after a rest', async () => {
  vi.useFakeTimers({ now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const limiter = new RateLimiter(1000);
  const starts: Record<string, number> = {};
  const run = (name: string, isBackground = false) =>
    limiter.limit(async () => Object.assign(starts, { [name]: Date.now() }), { isBackground });

  const failing = expect(limiter.limit(() => Promise.reject(new Error('down')))).rejects.toThrow('down');
  void run('history', true);
  void run('second');
  await vi.advanceTimersByTimeAsync(1500);
  void run('late');
  await vi.advanceTimersByTimeAsync(4500);
  await run('rested');
  await failing;
  expect(starts).toEqual({ second: 1000, late: 2000, history: 3000, rested: 6000 });
});
