/*
 * Checks how the program starts, restarts and stops Tor and the daemon, and what it does when they
 * are missing, crash or find their port taken. Each test starts its own desktop on a common
 * display, mostly with scripts in place of the real programs. The outcome is read from the log,
 * from the `starts` file that `noting` fills, and from the `tor/status` event. The helpers read
 * the shared `desktop`, so they work only once a test has assigned it.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { probe } from '../processes/probe.ts';
import { pressUntil } from '../testing/pressUntil.ts';
import { type Desktop, IDLE_DAEMON, IDLE_TOR, startDesktop, until } from '../testing/startDesktop.ts';
import { type Display, startDisplay } from '../testing/startDisplay.ts';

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

const readStarts = () => {
  try {
    return readFileSync(join(desktop.folder, 'starts'), 'utf8')
      .trim()
      .split('\n')
      .map((line) => {
        // The first word is the time in nanoseconds, the rest are the parameters: `1500000000 -e
        // 21324` gives 1.5 seconds and `-e 21324`.
        const [time, ...params] = line.split(' ');
        return { seconds: Number(time) / 1e9, params: params.join(' ') };
      });
  } catch {
    // The file appears with the first start, so without it there has been none. That lets a
    // waiting test ask again and again.
    return [];
  }
};

const count = (text: string) => desktop.lines.filter((line) => line.includes(text)).length;

const askTorStatus = () =>
  desktop.run(
    () =>
      new Promise((resolve) => {
        // Listens before it asks, so the answer can't be missed. `once` takes the next status that
        // arrives, whatever has caused it.
        window.desktopApi.once('tor/status', resolve);
        window.desktopApi.getStatus();
      }),
  );

// In the first case the script can't find its command and ends at once, which must not lead to a
// second start. In the second the settings break off in the middle of their JSON, and Tor isn't
// started at all.
test.each([
  {
    trouble: 'Tor is not installed',
    options: {
      args: ['--log-level=debug', '--tor'],
      programs: { 'tor/tor': '#!/bin/sh\nexec no-such-tor\n' },
    },
    starts: 1,
  },
  {
    trouble: 'The settings are damaged',
    options: { files: { '../config/orvel/settings.json': '{"torSettings": {"runn' } },
    starts: 0,
  },
])('$trouble: Tor is not said to be on, and the user decides how to go on', async (example) => {
  const { trouble, options, starts } = example;
  desktop = await startDesktop({ display, ...options });
  await desktop.logged(`ERROR(tor): ${trouble}`);
  expect(await askTorStatus()).toBe(false);
  // Empty proxy rules let requests go out directly, so they must not be set until the user has
  // chosen to go on without Tor.
  expect(count('Setting proxy rules to ""')).toBe(0);
  await until('the question', () => display.takesKeys(trouble));
  display.xdotool('key', 'Right', 'Right', 'Return');
  await desktop.logged('Setting proxy rules to ""');
  expect(count('(process-tor): Starting process:')).toBe(starts);
});

test('a Tor that is switched off right after its crash stays off', async () => {
  // The replacement is a function because `$$` in a replacement string would shrink to a single
  // `$`. The new line goes right after the script's first, so the shell notes its process id
  // before anything else.
  const crashing = IDLE_TOR.replace('\n', () => '\necho $$ > "$HOME/tor.pid"\n');
  desktop = await startDesktop({
    display,
    args: ['--log-level=debug', '--tor'],
    programs: { 'tor/tor': crashing },
  });
  expect(await askTorStatus()).toBe(true);
  process.kill(Number(readFileSync(join(desktop.folder, 'tor.pid'), 'utf8')), 'SIGKILL');
  await desktop.logged('(process-tor): Auto restarting');
  // Comes while the restart is announced but possibly not yet carried out, so switching off has to
  // cancel it too.
  await desktop.run(() => window.desktopApi.toggleTor(false));
  expect(await askTorStatus()).toBe(false);
  const starts = count('(process-tor): Starting process:');
  // Only time can show that nothing comes.
  await wait(2500);
  expect(count('(process-tor): Starting process:')).toBe(starts);
});

test('quick changes of Tor leave one program', async () => {
  desktop = await startDesktop({ display, programs: { 'tor/tor': IDLE_TOR } });
  // Each change is told when it has been carried out.
  const told = await desktop.run(
    () =>
      new Promise((resolve) => {
        const changes = [true, false, true, true];
        const heard: boolean[] = [];
        window.desktopApi.on('tor/status', (running: boolean) => {
          if (heard.push(running) === changes.length) resolve(heard);
        });
        for (const running of changes) window.desktopApi.toggleTor(running);
      }),
  );
  expect(told).toEqual([true, false, true, true]);
  // The changes on, off, on, on make two starts and one exit: the last one finds Tor running and
  // must neither start nor end anything.
  expect([count('(process-tor): Starting process:'), count('(process-tor): Exited')]).toEqual([2, 1]);
});

test("the user hears that the demo's daemon is in the way, and the own one follows it", async () => {
  const { createServer } = await import('node:http');
  const other = createServer((_, answer) => answer.writeHead(403).end()).listen(21325, '127.0.0.1');
  desktop = await startDesktop({ display });
  const title = 'Another program is using the devices.';
  await until('the message', () => display.titles().includes(title));
  await pressUntil(display, 'Return', 'the end of the message', () => !display.titles().includes(title));
  // `close` only stops taking new connections, so the open ones are ended as well to make the port
  // free. From then on a status of 200 can come only from the own daemon, as the other one
  // answered 403.
  other.close();
  other.closeAllConnections();
  await until(
    'the daemon',
    () =>
      probe(21325, 'POST')
        .then(({ status }) => status === 200)
        .catch(() => false),
    30_000,
  );
});

test("another user's daemon is used while it lasts, and the own one follows it", async () => {
  const { createServer } = await import('node:http');
  // Answers any request with a version, unlike the 403 in the test before, and so passes for a
  // running daemon.
  const other = createServer((_, answer) => answer.end('{"version":"3.0.0"}')).listen(21325, '127.0.0.1');
  desktop = await startDesktop({ display, programs: { 'bridge/brenikd': noting(IDLE_DAEMON) } });
  await desktop.logged('Canceling process start (service running)');
  other.close();
  other.closeAllConnections();
  await until('the own daemon', () => readStarts().length === 1);
});

test('a daemon that already serves is used and left alone', async () => {
  const { spawn } = await import('node:child_process');
  // The script goes to `sh -c` without its first line and is a child of the test, not of the
  // program.
  const other = spawn('sh', ['-c', IDLE_DAEMON.replace(/^#!.*\n/, '')], { stdio: 'ignore' });
  desktop = await startDesktop({ display, programs: { 'bridge/brenikd': noting(IDLE_DAEMON) } });
  await desktop.logged('Canceling process start (service running)');
  expect(readStarts()).toEqual([]);
  const { lines } = desktop;
  await desktop.stop();
  expect(
    lines.some((line) => line.includes("(process-brenikd): Couldn't stop process (already stopped)")),
  ).toBe(true);
  expect(other.exitCode).toBeNull();
  other.kill();
});
