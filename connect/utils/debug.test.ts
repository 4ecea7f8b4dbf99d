/*
 * Checks that a log drops its oldest messages, prints while enabled and merges with others by
 * time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { debug } from './index.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('logs keep the last hundred messages', () => {
  const log = debug.initLog('Long');
  // Writes 101 messages, 0 to 100, so message 0 is dropped and 1 comes first.
  for (let i = 0; i <= 100; i++) log.log('message', i);
  expect(log.messages).toHaveLength(100);
  expect(log.messages[0]).toEqual({
    level: 'log',
    prefix: 'Long',
    message: ['message', 1],
    timestamp: Date.now(),
  });
});

test('logs print only while they are enabled, and come together by time', () => {
  const printed = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const [first, second] = [debug.initLog('First'), debug.initLog('Second')];
  second.warn('a');
  vi.advanceTimersByTime(1);
  first.warn('b');
  expect(printed).not.toHaveBeenCalled();
  debug.enableLogByPrefix('First', true);
  vi.advanceTimersByTime(1);
  second.warn('c');
  first.warn('d');
  expect(printed.mock.calls).toEqual([['First', 'd']]);
  // The registry is shared by all logs of the process, so those of other modules are filtered out.
  const texts = debug.getLog().filter(({ prefix }) => ['First', 'Second'].includes(prefix));
  // "d" and "c" have the same timestamp. The sort is stable, and First was registered before
  // Second, so "d" comes first although it was written later.
  expect(texts.map(({ message }) => message[0]).join('')).toBe('abdc');
});
