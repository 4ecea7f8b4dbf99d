import type { ChildProcess } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import {
  type DeviceOptions,
  SCENE_SEED,
  type SceneName,
  startDaemon,
  startDevice,
  startWorld,
} from '@orvel/simulator';
import { type Browser, chromium, type Page, selectors } from 'playwright';
import { findChromium } from '../../desktop/shell/findChromium.ts';
import { readLines } from '../../desktop/testing/readLines.ts';
import { spawnBound } from '../../desktop/testing/spawnBound.ts';
import { until } from '../../desktop/testing/startDesktop.ts';
import { startDisplay } from '../../desktop/testing/startDisplay.ts';
import { DEMO, PORTS } from '../demo/DEMO.ts';
import { removeNewest } from './removeNewest.ts';

const ROOT = join(import.meta.dirname, '../..');
/** Only a failing test waits this long. */
const TIMEOUT = Number(process.env.E2E_TIMEOUT ?? 45_000);

export interface AppOptions {
  scene?: SceneName;
  /** Each is a Sorn with the scenes' seed that presses its own buttons, unless told otherwise. */
  devices?: (DeviceOptions & { unplugged?: boolean })[];
  /** The real program knows no local chain, and starts with the onboarding. */
  program?: 'demo' | 'real';
  /** A command in the place of the built program. */
  command?: string[];
  /** Takes from the page what the oldest browser of the program lacks. */
  isOldBrowser?: boolean;
  /** The demo starts with the onboarding too. */
  firstRun?: boolean;
  args?: string[];
  env?: NodeJS.ProcessEnv;
  /** More switches for the window's Chromium. */
  browserArgs?: string[];
  size?: [width: number, height: number];
}

export type StartedApp = Awaited<ReturnType<typeof startApp>>;

selectors.setTestIdAttribute('data-test');

/** The built program in a window of its own, with daemon, devices, chains and services on their fixed ports. */
export const startApp = async ({
  scene = 'usual',
  devices: wanted = [{}],
  program = 'demo',
  command,
  isOldBrowser = false,
  firstRun = false,
  args = [],
  env,
  browserArgs = [],
  size: [width, height] = [1280, 860],
}: AppOptions = {}) => {
  const home = mkdtempSync(join(tmpdir(), 'orvel-app-'));
  const dataFolder = join(home, 'config', program === 'demo' ? 'orvel-demo' : 'orvel');
  const portFile = join(dataFolder, 'profile/DevToolsActivePort');
  const openedFile = join(home, 'opened');
  for (const folder of [join(home, 'bin'), dataFolder]) mkdirSync(folder, { recursive: true });
  const built = join(ROOT, 'desktop', program === 'demo' ? 'dist-demo' : 'dist');
  const started = isOldBrowser ? join(home, 'program') : built;
  if (isOldBrowser) {
    cpSync(built, started, { recursive: true });
    removeNewest(join(started, 'build'));
  }
  writeFileSync(join(dataFolder, 'settings.json'), JSON.stringify({ winBounds: { width, height } }));
  const programs = {
    // The shipped program has no switch that lets a test in.
    chromium: `exec '${findChromium()}' --remote-debugging-port=0 ${browserArgs.map((arg) => `'${arg}'`).join(' ')} "$@"`,
    'xdg-open': `printf '%s\\n' "$1" >>'${openedFile}'`,
    'xdg-mime': '',
    pkexec: 'exit 1',
  };
  for (const [name, script] of Object.entries(programs))
    writeFileSync(join(home, 'bin', name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });

  const [display, world, devices] = await Promise.all([
    startDisplay(`${width + 40}x${height + 80}`),
    startWorld({ scene }),
    Promise.all(
      wanted.map(async ({ unplugged, ...options }) => {
        const device = await startDevice({ seed: SCENE_SEED, auto: true, label: 'My wallet', ...options });
        if (unplugged) await device.control('unplug');
        return device;
      }),
    ),
  ]);
  const openDaemon = () =>
    startDaemon({
      port: PORTS.daemon,
      devices: devices.map(({ port }) => port),
      args: ['--no-usb', ...(program === 'demo' ? ['--origin', DEMO.origin] : [])],
    });
  let daemon = await openDaemon();

  /** A daemon of the program's own would have ended with it, and its sessions too. */
  const releaseDevices = async () => {
    const ask = (path: string) => fetch(`${daemon.url}/${path}`, { method: 'POST' });
    const listed = await ask('enumerate').then(
      (response) => response.json(),
      () => [],
    );
    for (const { session } of listed as { session: string | null }[])
      if (session) await ask(`release/${session}`);
  };

  const errors: string[] = [];
  let child: ChildProcess;
  let shell: Browser;
  let page: Page;
  let outside: Browser | undefined;

  const attach = async () => {
    shell = await until(
      'the window',
      async () => {
        const [port] = readLines(portFile);
        if (!port) return undefined;
        return chromium
          .connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true })
          .catch(() => undefined);
      },
      TIMEOUT,
    );
    const findPage = () =>
      shell
        .contexts()[0]
        ?.pages()
        .find((page) => page.url().startsWith('http://localhost'));
    page = await until('the page', findPage, TIMEOUT);
    page.setDefaultTimeout(TIMEOUT);
    page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
    page.on('console', (message) => {
      if (message.text().includes('Content Security Policy')) errors.push(message.text());
    });
  };

  /** `beforeAttach` lets a measurement leave the start alone: a page that is watched is slower. */
  const launch = async (beforeAttach?: () => Promise<unknown>) => {
    rmSync(portFile, { force: true });
    const [file = '', ...own] = command ?? [process.execPath, join(started, 'main/orvel.js')];
    child = spawnBound(file, [...own, ...args, ...(firstRun ? ['--first-run'] : [])], {
      cwd: home,
      stdio: ['ignore', 'ignore', 'inherit'],
      env: {
        ...process.env,
        DISPLAY: display.name,
        HOME: home,
        XDG_CONFIG_HOME: join(home, 'config'),
        XDG_DATA_HOME: join(home, 'data'),
        XDG_CACHE_HOME: join(home, 'cache'),
        PATH: `${join(home, 'bin')}:${process.env.PATH}`,
        // The tests look for English texts.
        LANGUAGE: 'en',
        // Its own daemon never runs: it would follow ours when a test stops that.
        ORVEL_NODE: 'false',
        ...env,
      },
    });
    await beforeAttach?.();
    await attach();
  };

  /** The program ends with its window, also one that has restarted itself and is no child of ours any more. */
  const quit = async (signal: NodeJS.Signals = 'SIGTERM') => {
    const hasEnded = () => child.exitCode !== null || child.signalCode !== null;
    if (hasEnded()) await page.close().catch(() => {});
    else child.kill(signal);
    await until('the end of the program', () => hasEnded() && !shell.isConnected(), TIMEOUT);
    await releaseDevices();
  };

  await launch();
  return {
    /** Another one after each restart. */
    get page() {
      return page;
    },
    world,
    devices,
    device: devices[0]!,
    display,
    home,
    dataFolder,
    /** What the page has thrown, and what the content policy has refused. */
    errors,
    /** The addresses that were handed to the system's browser. */
    opened: () => readLines(openedFile),
    /** Opens an address in another Chromium, as the system's browser would. */
    async browse(url: string, browserArgs: string[] = []) {
      outside ??= await chromium.launch({ executablePath: findChromium(), args: browserArgs });
      const tab = await outside.newPage();
      tab.setDefaultTimeout(TIMEOUT);
      await tab.goto(url);
      return tab;
    },
    /** Waits until the page shows this. */
    see: (text: string | RegExp) => page.getByText(text).filter({ visible: true }).first().waitFor(),
    /** Leaves the first run's welcome, with a device that is set up already. */
    async passWelcome() {
      await page.getByTestId('@onboarding/continue-button').click();
      await page.getByTestId('@onboarding/exit-app-button').click();
    },
    stopDaemon: () => daemon.stop(),
    async startDaemon() {
      daemon = await openDaemon();
    },
    quit,
    launch,
    async restart(signal?: NodeJS.Signals) {
      await quit(signal);
      await launch();
    },
    /** Follows the program through a restart of its own. */
    async followRestart() {
      await until('the end of the window', () => !shell.isConnected(), TIMEOUT);
      await releaseDevices();
      await attach();
    },
    /** With VITE_PICTURES set, saves test-results/screens/NAME-light.png and NAME-dark.png. */
    async picture(name: string) {
      if (!process.env.VITE_PICTURES) return;
      for (const colorScheme of ['dark', 'light'] as const) {
        await page.emulateMedia({ colorScheme });
        await page.locator(`html[data-theme=${colorScheme}]`).waitFor({ state: 'attached' });
        const path = join(ROOT, `test-results/screens/${name}-${colorScheme}.png`);
        await page.screenshot({ path, animations: 'disabled' });
      }
    },
    async stop() {
      // What a failed test saw last.
      if (process.env.VITE_PICTURES)
        await page
          .screenshot({ path: join(ROOT, `test-results/screens/last-${Date.now()}.png`) })
          .catch(() => {});
      try {
        await quit();
      } finally {
        await Promise.all([
          outside?.close(),
          daemon.stop(),
          world.stop(),
          ...devices.map(({ stop }) => stop()),
        ]);
        display.stop();
        // A program that has restarted itself may still be writing its profile.
        const remove = () =>
          rm(home, { recursive: true, force: true }).then(
            () => true,
            () => false,
          );
        await until('the removal of its folder', remove, TIMEOUT);
      }
    },
  };
};
