/*
 * Runs the demo's start command as a person would, on a display of its own and with a temporary
 * home, and watches it from outside. The long test talks to the device through the connect client,
 * to the wallet's page through the browser's debugging port, and to the chain over HTTP, while
 * /proc shows which programs live. Its steps build on one another, from the first payment to
 * Ctrl-C. The tests after it cover a start without a window, and which texts the built folders
 * hold.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createClient } from '../connect/client/createClient.ts';
import { openHere } from '../connect/client/openHere.ts';
import { probe } from '../desktop/processes/probe.ts';
import { findChromium } from '../desktop/shell/findChromium.ts';
import { readLines } from '../desktop/testing/readLines.ts';
import { until } from '../desktop/testing/startDesktop.ts';
import { type Display, startDisplay } from '../desktop/testing/startDisplay.ts';

/**
 * Besides keeping the run's files apart, this path marks its programs: they inherit HOME, by which
 * findPrograms knows them.
 */
const home = mkdtempSync(join(tmpdir(), 'orvel-run-'));
let display: Display;

beforeAll(async () => {
  display = await startDisplay();
});

afterAll(() => {
  display.stop();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
});

/** The programs that were started with this home, by their command lines. */
const findPrograms = () =>
  readdirSync('/proc').flatMap((id) => {
    // A process may end between the listing and the reading, and /proc also has entries that are
    // no processes. Both throw here and are passed over.
    try {
      // Entries in environ end with a NUL. Matching it too keeps out a home whose path merely
      // begins like this one.
      if (!readFileSync(`/proc/${id}/environ`, 'utf8').includes(`HOME=${home}\0`)) return [];
      const command = readFileSync(`/proc/${id}/cmdline`, 'utf8').replaceAll('\0', ' ');
      return command ? [{ id: Number(id), command }] : [];
    } catch {
      return [];
    }
  });

/** Has the device show an address, for which it presses its own button, and tell one of XRP. */
const askForAddresses = async () => {
  const connect = createClient(openHere());
  // Listening starts before init, so that a device which connects during it isn't missed.
  const connected = new Promise((resolve) => connect.on('device-connect', resolve));
  const manifest = { email: 'tests@orvel.example', appUrl: 'tests' };
  await connect.init({ manifest, popup: false, webusb: false, transportReconnect: true });
  await connected;
  const path = "m/84'/1'/0'/0/9";
  const responses = [
    await connect.rippleGetAddress({
      path: "m/44'/144'/0'/0/0",
      showOnBrenik: false,
      useEmptyPassphrase: true,
    }),
    await connect.getAddress({ coin: 'regtest', path, useEmptyPassphrase: true }),
  ];
  connect.dispose();
  return responses;
};

/** The port on which the window's browser lets the test in. */
const readPort = () => readLines(join(home, 'config/orvel-demo/profile/DevToolsActivePort'))[0];

/** Has the page use its line to the main program. */
const callMain = async (method: 'toggleTor' | 'clearStore' | 'appRestart', ...values: unknown[]) => {
  // Read anew for each call, because a restarted browser listens on another port.
  const port = await until('the browser', readPort);
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
  const page = await until('the page', () =>
    browser
      .contexts()[0]!
      .pages()
      .find((page) => page.url().startsWith('http://localhost')),
  );
  // The function runs inside the page and sees none of this scope, so the method's name and its
  // values travel as arguments.
  await page.evaluate(([name, args]) => window.desktopApi[name](...args), [method, values] as const);
  // For a browser reached over its debugging port this only disconnects; the wallet's window stays
  // open.
  await browser.close();
};

const readChain = async () =>
  (await (await fetch('http://127.0.0.1:19121/regtest')).json()) as { height: number; pending: string[] };

test('one command opens the wallet in a living world, and Ctrl-C ends all of it, also after a crash', async () => {
  // Port 0 lets the browser pick a free port, which it writes to DevToolsActivePort in its
  // profile. With exec the browser takes the shell's place and process id, so signals reach it
  // directly.
  writeFileSync(
    join(home, 'chromium'),
    `#!/bin/sh\nexec '${findChromium()}' --remote-debugging-port=0 "$@"\n`,
    {
      mode: 0o755,
    },
  );
  // As in a terminal, Ctrl-C goes to the whole group.
  const run = spawn('./run', ['--auto'], {
    cwd: join(import.meta.dirname, '..'),
    env: {
      ...process.env,
      DISPLAY: display.name,
      HOME: home,
      XDG_CONFIG_HOME: join(home, 'config'),
      PATH: `${home}:${process.env.PATH}`,
    },
    stdio: ['ignore', 'ignore', 'inherit'],
    detached: true,
  });
  await until('the window', () => display.titles().includes('Vexlon Orvel'), 90_000);

  expect(await askForAddresses()).toMatchObject([{ success: true }, { success: true }]);
  // The XRP address was asked for without showing it, so only the regtest one gets paid. The
  // payment stays pending for about ten seconds until its block, and the polling has to see it
  // within that time.
  await until('the payment to it', async () => (await readChain()).pending.length === 1);
  await until('its block', async () => (await readChain()).pending.length === 0);

  // Its id serves twice: the same process has to outlive the wallet's restart, and is then killed
  // to force a new one.
  const chain = await until('the chain', () =>
    findPrograms().find(({ command }) => command.includes('simulator/world/main.ts')),
  );

  await callMain('toggleTor', true);
  // A refused connection counts as "not yet", so the waiting goes on instead of failing.
  await until('Tor', () => probe(9050, 'GET').catch(() => undefined));

  // As the settings' reset does.
  await callMain('clearStore');
  // Kept from before the restart, as only a changed port tells the next browser from the old one.
  const port = readPort();
  // The restart may cut the connection before the call has its answer, so a rejection is expected
  // here.
  await callMain('appRestart').catch(() => {});
  await until('the next browser', () => readPort() !== port, 60_000);
  await callMain('toggleTor', false);
  expect(findPrograms().map(({ id }) => id)).toContain(chain.id);

  // SIGKILL leaves the chain no chance to clean up. The run then finds the chain's port free and
  // opens the world again, under a new process id.
  process.kill(chain.id, 'SIGKILL');
  await until('the next chain', () =>
    findPrograms().some(({ id, command }) => id !== chain.id && command.includes('simulator/world/main.ts')),
  );

  // A negative id addresses a process group. The run leads one of its own because it was spawned
  // detached; otherwise the signal wouldn't reach its children this way.
  process.kill(-run.pid!, 'SIGINT');
  const [code] = await once(run, 'exit');
  expect(code).toBe(0);
  await until('the end of all programs', () => findPrograms().length === 0);

  // Nothing of the real program was touched: no data folder, no menu entry, no handler of links.
  expect(existsSync(join(home, 'config/orvel-demo'))).toBe(true);
  for (const path of ['config/orvel', 'config/mimeapps.list', '.local/share/applications'])
    expect(existsSync(join(home, path)), path).toBe(false);
});

test.each([
  [':9999', 'Chromium showed no window'],
  ['', 'neither DISPLAY nor WAYLAND_DISPLAY is set'],
])('with the display "%s" the terminal says why there is no window', (name, reason) => {
  const env = {
    ...process.env,
    DISPLAY: name,
    WAYLAND_DISPLAY: '',
    HOME: home,
    XDG_CONFIG_HOME: join(home, 'config'),
  };
  // Waits until the command has ended, so the test also shows that it gives up by itself.
  const { status, stderr } = spawnSync('./run', ['--auto'], {
    cwd: join(import.meta.dirname, '..'),
    env,
    encoding: 'utf8',
  });
  expect(stderr).toContain(reason);
  expect(status).toBe(1);
});

/**
 * With -F the dots in addresses and file names match only dots. The status is 0 only when the text
 * was found, so the folders have to be built beforehand.
 */
const holds = (folder: string, text: string) =>
  spawnSync('grep', ['-rqF', text, join(import.meta.dirname, '../desktop', folder)]).status === 0;

test.each(['Never send real coins', '127.0.0.1:19121/btc', 'demo.vexlon.example'])(
  'only the demo holds "%s"',
  (text) => {
    expect([holds('dist-demo', text), holds('dist', text)]).toEqual([true, false]);
  },
);

test('the real program carries no firmware of the software device', () => {
  const isThere = (text: string) => [holds('../simulator', text), holds('dist', text)];
  // Finding the text in the simulator shows that it is still a fitting mark; only then does its
  // absence from dist say something.
  expect(isThere('It holds no real firmware')).toEqual([true, false]);
  expect(isThere('brenik-2.4.3.bin')).toEqual([true, false]);
});
