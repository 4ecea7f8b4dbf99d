/*
 * Runs the whole desktop program on a display with shell scripts in place of its daemon and Tor.
 * The results are read from its log, from the messages that the page notes and from the file
 * `starts`, which the `noting` scripts write. Each test starts its own `desktop`, stopped after
 * it, while the display serves them all.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { probe } from './processes/probe.ts';
import {
  type Desktop,
  IDLE_DAEMON,
  IDLE_TOR,
  STUBBORN_TOR,
  startDesktop,
  until,
} from './testing/startDesktop.ts';
import { type Display, startDisplay } from './testing/startDisplay.ts';

let display: Display;
let desktop: Desktop;

beforeAll(async () => {
  display = await startDisplay();
});

afterEach(() => desktop.stop());
afterAll(() => display.stop());

/** Notes when it started and how, then goes on as the rest says. */
const noting = (rest: string) =>
  `#!/bin/sh\necho "$(date +%s%N) $*" >> "$HOME/starts"\n${rest.replace(/^#!.*\n/, '')}`;

/**
 * Reads back what `noting` wrote: nanoseconds, a space, then the parameters. Before the first
 * start there is no file, and the failed read gives an empty list.
 */
const readStarts = () => {
  try {
    return readFileSync(join(desktop.folder, 'starts'), 'utf8')
      .trim()
      .split('\n')
      .map((line) => {
        const [time, ...params] = line.split(' ');
        return { seconds: Number(time) / 1e9, params: params.join(' ') };
      });
  } catch {
    return [];
  }
};

test('a daemon that dies is started again as it was; a program that ignores the request to end is killed', async () => {
  desktop = await startDesktop({
    display,
    args: ['--log-level=debug', '--bridge-dev'],
    programs: { 'bridge/brenikd': noting('sleep 1'), 'tor/tor': STUBBORN_TOR },
  });
  await desktop.run(() => {
    window.notes = [];
    window.desktopApi.on('tor/status', (running: boolean) => window.notes.push(running));
    window.desktopApi.toggleTor(true);
  });
  await until('the fake Tor', () => probe(9050, 'GET').catch(() => undefined));
  await until('the status', async () => (await desktop.run(() => window.notes)).length > 0);
  await desktop.run(() => window.desktopApi.toggleTor(false));
  // The daemon's start is refused for 3 s after the last one, and 2 s pass before it is tried again.
  await until('the next start', () => readStarts().length > 1);
  const [first, second] = readStarts();
  // The script ends after 1 s. The throttle of 3 s is then still set, so the restart waits 2 + 3
  // s, which puts the second start about 6 s after the first.
  expect(second!.seconds - first!.seconds).toBeGreaterThan(5.5);
  expect(second!.seconds - first!.seconds).toBeLessThan(8);
  expect([first!.params, second!.params]).toEqual(['-e 21324', '-e 21324']);

  // The checks come a second apart and ten of them only log, so the SIGKILL follows about 11 s
  // after the request to stop.
  await desktop.logged('going for the SIGKILL', 1, 20_000);
  await desktop.logged('INFO(process-tor): Killed successfully');
  expect(desktop.lines.filter((line) => line.includes('(process-tor): Still alive, checking'))).toHaveLength(
    10,
  );
  // The false is sent when the stop is done, not when it is asked for.
  expect(await desktop.run(() => window.notes)).toEqual([true, false]);
});

test('quick changes of Tor leave one program', async () => {
  desktop = await startDesktop({ display, programs: { 'tor/tor': IDLE_TOR } });
  await desktop.run(() => {
    for (const running of [true, false, true, true]) window.desktopApi.toggleTor(running);
  });
  await desktop.logged('(process-tor): Starting process:', 2);
  // Gives a surplus start or exit the time to show up in the log.
  await new Promise((resolve) => setTimeout(resolve, 1500));
  const count = (text: string) => desktop.lines.filter((line) => line.includes(text)).length;
  // The first true starts Tor, the false ends it and the second true starts it again; the last
  // finds it running. That makes two starts and one exit.
  expect([count('(process-tor): Starting process:'), count('(process-tor): Exited')]).toEqual([2, 1]);
});

test('a daemon that already serves is used and left alone', async () => {
  const { spawn } = await import('node:child_process');
  // Started by the test and not by the desktop program, so it has to outlive that. `sh -c` gets
  // the script without its first line.
  const other = spawn('sh', ['-c', IDLE_DAEMON.replace(/^#!.*\n/, '')], { stdio: 'ignore' });
  desktop = await startDesktop({ display, programs: { 'bridge/brenikd': noting(IDLE_DAEMON) } });
  await desktop.logged('Canceling process start (service running)');
  // The installed daemon would have left a line here had it been started.
  expect(readStarts()).toEqual([]);
  const { lines } = desktop;
  // `afterEach` stops the same desktop again, so `stop` has to bear a second call.
  await desktop.stop();
  expect(
    lines.some((line) => line.includes("(process-brenikd): Couldn't stop process (already stopped)")),
  ).toBe(true);
  expect(other.exitCode).toBeNull();
  other.kill();
});
