/*
 * Checks who gets a folder's lock, who hands over its arguments and who fails. Several calls
 * within this one process play the separate starts of the program. Locks are released at the end
 * of each test, because they belong to the process and not to the folder that is removed.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { takeInstanceLock } from './takeInstanceLock.ts';

const makeFolder = () => {
  // Longer than a socket's path may be.
  const root = mkdtempSync(join(tmpdir(), 'orvel-lock-'));
  const folder = join(root, 'x'.repeat(150));
  mkdirSync(folder);
  onTestFinished(() => rmSync(root, { recursive: true }));
  return folder;
};

test('one instance a folder; the others hand over their arguments', async () => {
  const folder = makeFolder();
  const received: string[][] = [];
  // All three start at once and any of them may win, so the test counts the results instead of
  // expecting a certain one.
  const starts = await Promise.all(
    ['a', 'b', 'c'].map((arg) => takeInstanceLock(folder, [arg], (args) => received.push(args))),
  );
  const [lock, ...more] = starts.filter(Boolean);
  expect([lock === undefined, more.length, received.length]).toEqual([false, 0, 2]);
  // Another folder has a lock of its own, which can be had while the first is still held.
  const other = await takeInstanceLock(makeFolder(), [], () => {});
  expect(other).toBeDefined();
  other?.release();
  lock?.release();
});

test('a start beside an instance that is quitting takes its place', async () => {
  const folder = makeFolder();
  const old = await takeInstanceLock(folder, [], () => {});
  old?.stopReceiving();
  const next = takeInstanceLock(folder, ['bitcoin:x'], () => {});
  // The waiting start tries again about every 100 ms, so it finds the lock free soon after this,
  // well within its default timeout.
  setTimeout(() => old?.release(), 300);
  const lock = await next;
  expect(lock).toBeDefined();
  lock?.release();
});

test("a lock whose holder doesn't answer is an error", async () => {
  const folder = makeFolder();
  const other = await takeInstanceLock(folder, [], () => {});
  other?.stopReceiving();
  // With 200 ms instead of the default 15 seconds, the call gives up quickly.
  await expect(takeInstanceLock(folder, [], () => {}, 200)).rejects.toThrow('Another process holds the lock');
  other?.release();
});
