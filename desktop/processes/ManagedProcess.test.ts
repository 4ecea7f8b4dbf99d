/*
 * Tests `ManagedProcess` through a small subclass that runs real shell scripts in a temporary
 * folder, while the timers of the class run on fake time. A folder called `port` stands for the
 * service: as long as it exists, `status` reports one. Cooldowns and checks are passed by
 * advancing the clock, whereas the work of the scripts takes real time and is waited for. Most
 * results are counted in the collected log lines.
 */
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { killBound } from '../shell/spawnBound.ts';
import { ManagedProcess, type ProcessStatus } from './ManagedProcess.ts';

/**
 * Hoisted because `vi.mock` is moved above the imports, where an ordinary constant wouldn't be set
 * yet.
 */
const environment = vi.hoisted(() => ({ lines: [] as string[], resourcesPath: '' }));

vi.mock('../environment.ts', () => {
  const log = (_: string, text: string | string[]) => environment.lines.push(...[text].flat());
  return {
    isDev: false,
    logger: { debug: log, info: log, warn: log, error: log },
    // A getter, since each test has a new folder; a plain value would stay as it was when the mock
    // was made.
    get resourcesPath() {
      return environment.resourcesPath;
    },
  };
});

const created: Program[] = [];

class Program extends ManagedProcess {
  constructor() {
    super('folder', 'program', { startupCooldown: 3, succession: 2 });
    created.push(this);
  }

  async status(): Promise<ProcessStatus> {
    const service = existsSync(getPort());
    return { service, process: service || this.process !== undefined };
  }
}

/** Stands in for the port: only one program can make this folder. */
const getPort = () => join(environment.resourcesPath, 'port');
/**
 * `mkdir` fails when the folder exists, so a second program exits with 1, as if the port were
 * taken. `exec` puts `sleep` in the shell's place, so a signal to the child reaches it.
 */
const SERVE = 'mkdir ../../port || exit 1; touch runs; exec sleep 1000';

let program: Program;
const count = (text: string) => environment.lines.filter((line) => line.includes(text)).length;

/**
 * No system name in the path, because the mock sets `isDev` to false.
 */
const getFolder = () => join(environment.resourcesPath, 'bin/folder');

const install = (script: string) => {
  mkdirSync(getFolder(), { recursive: true });
  writeFileSync(join(getFolder(), 'program'), `#!/bin/sh\n${script}`, { mode: 0o755 });
};

/** Starts a script and waits until it has told by a file that it runs. */
const start = async (script: string) => {
  install(script);
  await program.start(['-e', '1']);
  while (!existsSync(join(getFolder(), 'runs'))) await wait(5);
};

beforeEach(() => {
  environment.lines.length = 0;
  environment.resourcesPath = mkdtempSync(join(tmpdir(), 'orvel-program-'));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  program = new Program();
});

afterEach(async () => {
  vi.useRealTimers();
  for (const each of created.splice(0)) {
    // Set before the kill, or `onExit` would plan a restart after the test.
    each.stopped = true;
    const child = each.process;
    if (!child) continue;
    const ended = once(child, 'exit');
    // With what it has just started, which may still make its folder.
    killBound(child);
    await ended;
  }
  rmSync(environment.resourcesPath, { recursive: true });
});

// After 1 s the throttle of 3 s is still set, so the restart takes 2 + 3 = 5 s. After 10 s it is
// gone, and 2 s are enough.
test.each([
  ['while another start would be refused', 1000, 5000],
  ['later', 10_000, 2000],
])('a program that dies %s is started again as it was', async (_, age, delay) => {
  await start('touch runs; exec sleep 1000');
  await vi.advanceTimersByTimeAsync(age);
  program.process!.kill('SIGKILL');
  await once(program.process!, 'exit');
  await vi.advanceTimersByTimeAsync(delay - 1);
  expect(count('Starting process:')).toBe(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(count('- Params: -e,1')).toBe(2);
});

test('a program that ignores the request to end is killed after ten checks', async () => {
  await start('trap "" TERM; touch runs; while :; do sleep 1; done');
  const child = program.process!;
  let isStopped = false;
  const stopping = program.stop().then(() => {
    isStopped = true;
  });
  // Ten checks in 10 s only log. The eleventh, a second later, sends the SIGKILL.
  await vi.advanceTimersByTimeAsync(10_000);
  expect([count('Still alive, checking again...'), child.signalCode, isStopped]).toEqual([10, null, false]);
  await vi.advanceTimersByTimeAsync(1000);
  await stopping;
  expect([child.signalCode, count('Exited, code: N/A (Stopped: Yes)')]).toEqual(['SIGKILL', 1]);
});

test('a start that was overtaken by a stop starts nothing', async () => {
  const starting = program.start();
  // Comes while `start` still waits for its first result. The higher turn makes that start return
  // before it launches anything.
  await program.stop();
  await starting;
  expect(count('Starting process:')).toBe(0);
});

test('a program follows another one that served in its place, but not while that only restarts', async () => {
  install(SERVE);
  mkdirSync(getPort());
  await program.start(['-e', '1']);
  await vi.advanceTimersByTimeAsync(60_000);
  rmSync(getPort(), { recursive: true });
  // One look finds the port free. It is taken again before the second, which sets the count of
  // misses back to 0.
  await vi.advanceTimersByTimeAsync(2000);
  mkdirSync(getPort());
  await vi.advanceTimersByTimeAsync(60_000);
  expect(count('Starting process:')).toBe(0);
  rmSync(getPort(), { recursive: true });
  // Two looks in a row, 2 s apart, now find it free, and the start goes on with its first
  // parameters.
  await vi.advanceTimersByTimeAsync(4000);
  expect(count('- Params: -e,1')).toBe(1);
});

test('a program that is stopped while another one serves never follows it', async () => {
  mkdirSync(getPort());
  await program.start();
  await program.stop();
  // The waiting loop still wakes once, sees that the turn has changed and gives up.
  rmSync(getPort(), { recursive: true });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(count('Starting process:')).toBe(0);
});

test('of two programs that follow at once, one serves and the other goes on waiting', async () => {
  // Both scripts wait for `ready` before they reach for the port, so both are started before
  // either can win.
  install(`while [ ! -e ready ]; do sleep 0.01; done; ${SERVE}`);
  mkdirSync(getPort());
  const programs = [program, new Program()];
  for (const each of programs) await each.start();
  rmSync(getPort(), { recursive: true });
  await vi.advanceTimersByTimeAsync(4000);
  expect(count('Starting process:')).toBe(2);
  writeFileSync(join(getFolder(), 'ready'), '');
  const findRunning = () => programs.filter(({ process }) => process);
  // The loser's `mkdir` fails, and its exit clears `process`.
  while (findRunning().length > 1) await wait(5);
  // The loser's automatic restart falls into this time. It finds the service running and goes back
  // to waiting, so the count stays at two.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(count('Starting process:')).toBe(2);

  const [first] = findRunning();
  await first!.stop();
  // The killed script leaves its folder behind, so the test has to free the port itself.
  rmSync(getPort(), { recursive: true });
  await vi.advanceTimersByTimeAsync(4000);
  expect(findRunning()).toEqual(programs.filter((each) => each !== first));
});
