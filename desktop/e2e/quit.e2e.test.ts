/*
 * Checks that the program ends properly however it is told to, by its window, a key, a signal or a
 * crash, and that what it has started ends too. Most tests call `startWith`, which waits until the
 * daemon and Tor have been started, then end the program and poll `findStarted` until nothing is
 * left. The exceptions are a daemon that stays for a device's unfinished backup, and a restart,
 * after which the programs run anew.
 */
import { readdirSync } from 'node:fs';
import { startDevice } from '@orvel/simulator';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test } from 'vitest';
import { findPrograms } from '../testing/findPrograms.ts';
import { pressUntil } from '../testing/pressUntil.ts';
import { type Desktop, IDLE_TOR, STUBBORN_DAEMON, startDesktop, until } from '../testing/startDesktop.ts';
import { type Display, startDisplay } from '../testing/startDisplay.ts';

const TOR_ON = { torSettings: { running: true, address: '127.0.0.1:9050' } };

let display: Display;
let desktop: Desktop;

beforeAll(async () => {
  display = await startDisplay();
});

afterEach(() => desktop.stop());
afterAll(() => display.stop());

/** What the program has started, and still runs. */
const findStarted = () => findPrograms(desktop.folder).filter((id) => id !== desktop.process.pid);

/** Stands for the timeout with a program that goes on after a crash. */
const SHORT_SLEEP = '#!/bin/sh\nexec /bin/sleep 1';

/**
 * Without a `daemon` its key is left out altogether, as spreading undefined adds nothing. The two
 * log lines are awaited because quitting earlier would leave nothing to stop.
 */
const startWith = async (daemon?: string) => {
  desktop = await startDesktop({
    display,
    files: { '../path/sleep': SHORT_SLEEP },
    settings: TOR_ON,
    programs: { 'tor/tor': IDLE_TOR, ...(daemon && { 'bridge/brenikd': daemon }) },
  });
  await desktop.run(() => 1);
  await desktop.logged('INFO(process-brenikd): Starting process:');
  await desktop.logged('INFO(process-tor): Starting process:');
};

test('closing the window runs the steps in order, and nothing stays', async () => {
  await startWith();
  await pressUntil(display, 'alt+F4', 'the end of the program', () => desktop.process.exitCode !== null);
  await desktop.ended();
  const steps = [
    'All windows closed',
    'Quitting app after all windows have been closed',
    'INFO(app): Quitting',
    'Stopping server (app quit)',
    'INFO(tor): Stopping (app quit)',
    'INFO(bridge): Stopping (app quit)',
  ];
  const order = steps.map((step) => desktop.lines.findIndex((line) => line.includes(step)));
  // A missing step has the index -1, which sorts to the front: `[-1, 4, 7]` would pass the check
  // of the order.
  expect(order).not.toContain(-1);
  // `sort` changes its array, so it works on a copy; otherwise the list would be compared with
  // itself.
  expect(order).toEqual([...order].sort((a, b) => a - b));
  await until('the end of all programs', () => findStarted().length === 0, 12_000);
});

test('after a crash nothing stays, not even a program that ignores the request to end', async () => {
  await startWith(STUBBORN_DAEMON);
  // Proves that the search finds the programs while they run. Were it blind, the wait below would
  // succeed at once and show nothing.
  expect(findStarted().length).toBeGreaterThan(2);
  desktop.process.kill('SIGKILL');
  await until('the end of all programs', () => findStarted().length === 0, 12_000);
});

test('only the daemon stays, for a device that is still showing the words of its backup', async () => {
  const device = await startDevice({ port: 21324, seed: `${'abandon '.repeat(11)}about`, needsBackup: true });
  onTestFinished(() => device.stop());
  desktop = await startDesktop({
    display,
    args: ['--bridge-dev'],
    files: { '../path/sleep': SHORT_SLEEP },
    programs: { 'bridge/brenikd': undefined },
  });
  const begin = () =>
    desktop.run(async () => {
      const ask = (path: string, body = '') =>
        fetch(`http://127.0.0.1:21325${path}`, { method: 'POST', body }).then((answer) => answer.text());
      // While there is no session to be had, false makes `until` try again, as does an error from
      // a page or daemon that isn't ready.
      const { session } = JSON.parse(await ask('/acquire/21324/null'));
      if (!session) return false;
      await ask(`/call/${session}`, '002200000000');
      // Not awaited, because this call stays open while the device waits for its button, and `run`
      // has to return before that.
      void ask(`/call/${session}`, '001b00000000');
      return true;
    });
  await until('the backup', () => begin().catch(() => false));
  await until('the first word', async () => (await device.state()).waits);
  desktop.process.kill('SIGTERM');
  await desktop.ended();
  await until('the end of all other programs', () => findStarted().length === 1);
  // The button is pressed only when the device waits for it, until the backup is finished. After
  // that the daemon has to end without being told.
  while ((await device.kept()).unfinished_backup)
    if ((await device.state()).waits) await device.control('press');
  await until('the end of the daemon', () => findStarted().length === 0);
});

test('goes on and ends well when its terminal is gone', async () => {
  await startWith();
  // With the reading end closed, further writes to the output fail. The program has to survive
  // that and still answer the page.
  desktop.process.stdout?.destroy();
  expect(await desktop.run(() => window.desktopApi.getTorAddress())).toBe('127.0.0.1:9050');
  desktop.process.kill('SIGHUP');
  await desktop.ended();
  await until('the end of all programs', () => findStarted().length === 0, 12_000);
});

test('quitting waits for what the page is still writing', async () => {
  await startWith();
  await desktop.run(
    () =>
      new Promise<void>((begun) => {
        void navigator.locks.request('unsaved-changes', { mode: 'shared' }, async () => {
          // Ends the call of `run` while the lock is still held, so the test can go on to the
          // signal.
          begun();
          // Holds the lock until somebody else asks for it, which happens here when the program is
          // told to quit. The file is written only then, so it exists at the end only if quitting
          // has waited for the lock.
          while (!(await navigator.locks.query()).pending?.length);
          await window.desktopApi.metadataWrite({ file: `${'0'.repeat(64)}.mtdt`, content: '00' });
        });
      }),
  );
  desktop.process.kill('SIGTERM');
  await desktop.ended();
  expect(readdirSync(`${desktop.folder}/config/orvel/labels`)).toHaveLength(1);
});

test('a restart skips the steps, and the new program finds its ports free', async () => {
  await startWith();
  await desktop.run(() => window.desktopApi.clearStore());
  await desktop.leave(() => window.desktopApi.appRestart());
  // Counts up to the second occurrence, as the first start has left the same line in the log.
  await desktop.logged('Application starting', 2);
  await desktop.logged('INFO(process-brenikd): Starting process:', 2);
  expect(desktop.lines.join()).not.toContain('Quitting');
  expect(await desktop.run(() => window.desktopApi.getTorAddress())).toBe('127.0.0.1:9050');
  await pressUntil(display, 'ctrl+q', 'the end of all programs', () => findStarted().length === 0);
});

test('ends well though it has only begun to start', async () => {
  desktop = await startDesktop({ display });
  // The first sign of life is enough: the signal should arrive before there is a window. The exit
  // code must be 0, and the missing window must not be reported as a fault.
  await desktop.logged('Application starting');
  desktop.process.kill('SIGTERM');
  await desktop.ended();
  expect([desktop.process.exitCode, desktop.lines.join()]).toEqual([
    0,
    expect.not.stringContaining('no window'),
  ]);
  await until('the end of all programs', () => findStarted().length === 0, 12_000);
});
