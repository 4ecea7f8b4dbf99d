/*
 * Checks how operations settle: from outside, through a failing task, or by time passing on a fake
 * clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deferred } from './index.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('an operation carries an id and a device, and settles once', async () => {
  const device = {};
  const wait = deferred.create<string>('ui-receive_pin', device);
  expect(wait).toMatchObject({ id: 'ui-receive_pin', device });
  wait.resolve('1234');
  // A promise keeps its first outcome, so this late rejection has no effect.
  wait.reject(new Error('too late'));
  expect(await wait.promise).toBe('1234');
});

test('a task rejects by failing, and settles nothing by ending', async () => {
  const settled = vi.fn();
  // The task's own result is dropped; without a call to `resolve` the operation stays pending.
  const ended = deferred.create(async () => 'result');
  ended.promise.then(settled, settled);
  await vi.advanceTimersByTimeAsync(10);
  expect(settled).not.toHaveBeenCalled();
  const failed = deferred.create(async () => {
    throw new Error('unplugged');
  });
  await expect(failed.promise).rejects.toThrow('unplugged');
});

test('createAsync starts its task when it is run', async () => {
  const task = vi.fn(async () => {});
  const operation = deferred.createAsync<number>(task);
  expect(task).not.toHaveBeenCalled();
  const running = operation.run();
  // `run` calls the task synchronously, so it has been called before anything is awaited.
  expect(task).toHaveBeenCalledOnce();
  operation.resolve(1);
  expect(await running).toBe(1);
});

test('time ends an operation', async () => {
  const ends = [
    deferred.resolveTimeoutPromise(10, 'value'),
    deferred.rejectTimeoutPromise(10, new Error('late')),
  ];
  // `allSettled` must attach its handlers before the clock moves, or the second promise would
  // reject with nobody listening.
  const results = Promise.allSettled(ends);
  await vi.advanceTimersByTimeAsync(10);
  expect(await results).toMatchObject([{ value: 'value' }, { reason: { message: 'late' } }]);
});
