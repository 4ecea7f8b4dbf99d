import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ManagedProcess, type ProcessStatus } from './ManagedProcess.ts';

const environment = vi.hoisted(() => ({ lines: [] as string[], resourcesPath: '' }));

vi.mock('../environment.ts', () => {
  const log = (_: string, text: string | string[]) => environment.lines.push(...[text].flat());
  return {
    isDev: false,
    logger: { debug: log, info: log, warn: log, error: log },
    get resourcesPath() {
      return environment.resourcesPath;
    },
  };
});

class Program extends ManagedProcess {
  constructor() {
    super('folder', 'program', { startupCooldown: 3 });
  }

  async status(): Promise<ProcessStatus> {
    return { service: false, process: this.process !== undefined };
  }
}

let program: Program;
const count = (text: string) => environment.lines.filter((line) => line.includes(text)).length;

/** Starts a script and waits until it has told by a file that it runs. */
const start = async (script: string) => {
  const folder = join(environment.resourcesPath, 'bin/folder');
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, 'program'), `#!/bin/sh\n${script}`, { mode: 0o755 });
  await program.start(['-e', '1']);
  while (!existsSync(join(folder, 'runs'))) await wait(5);
};

beforeEach(() => {
  environment.lines.length = 0;
  environment.resourcesPath = mkdtempSync(join(tmpdir(), 'orvel-program-'));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  program = new Program();
});

afterEach(async () => {
  vi.useRealTimers();
  program.stopped = true;
  const child = program.process;
  if (child?.kill('SIGKILL')) await once(child, 'exit');
  rmSync(environment.resourcesPath, { recursive: true });
});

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
  await vi.advanceTimersByTimeAsync(10_000);
  expect([count('Still alive, checking again...'), child.signalCode, isStopped]).toEqual([10, null, false]);
  await vi.advanceTimersByTimeAsync(1000);
  await stopping;
  expect([child.signalCode, count('Exited, code: N/A (Stopped: Yes)')]).toEqual(['SIGKILL', 1]);
});

test('a start that was overtaken by a stop starts nothing', async () => {
  const starting = program.start();
  await program.stop();
  await starting;
  expect(count('Starting process:')).toBe(0);
});
