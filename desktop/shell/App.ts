import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { AppWindow, type WindowOptions } from './AppWindow.ts';
import { deleteAtNextStart } from './cleanProfile.ts';
import { type Browser, launchChromium, prepareProfile, startSwitches } from './launchChromium.ts';
import { takeProfileBack } from './lendProfile.ts';
import { type MessageBox, MessageBoxes } from './MessageBoxes.ts';
import { Network } from './Network.ts';
import { ProxyForwarder, type ProxyRoute } from './ProxyForwarder.ts';
import { forgetProfileBrowser, rememberProfileBrowser } from './profileBrowser.ts';
import { endBoundPrograms, killBound, spawnBound } from './spawnBound.ts';
import { type InstanceLock, takeInstanceLock } from './takeInstanceLock.ts';
import { type EndedDownload, watchDownloads } from './watchDownloads.ts';

export interface AppOptions {
  /** Starts the program again. */
  command: readonly string[];
  /** The user's data folder, to which the single instance belongs. */
  folder: string;
  name: string;
  relaxed: boolean;
}

interface AppEvents {
  'second-instance': [args: string[]];
  'all-windows-closed': [];
  'child-gone': [type: string, reason: string];
  'dev-tools': [isOpen: boolean];
  'download-ended': [download: EndedDownload];
}

/** Longest wait for the browser to end by itself, so that it can write its database down. */
const BROWSER_TIMEOUT = 3000;
/** Longest wait for the page to finish its writes. */
const WRITES_TIMEOUT = 3000;
/** Moment granted to the other programs, so that a start right after this end finds their ports free. */
const PROGRAM_TIMEOUT = 1000;
const RESTART_TIMEOUT = 10_000;
/** An older one shows no window, or not all of the page. */
const MIN_BROWSER_VERSION = 132;
const NO_WINDOW = 'Chromium showed no window: is it installed, and is there a display?';
/** Longest wait for the page to open a message box. */
const PAGE_TIMEOUT = 1000;

/** The running program: its one instance, its browser and its end. */
export class App extends EventEmitter<AppEvents> {
  readonly network = new Network();
  /** Someone has asked it to quit or to start again. */
  isEnding = false;
  /** Of the SOCKS proxy on loopback through which the window's connections leave, once there is a window. */
  proxyPort = 0;
  readonly #options: AppOptions;
  readonly #proxy = new ProxyForwarder(this.network.opened, (port, socket) =>
    this.network.takeConnection(port, socket),
  );
  readonly #quitSteps: (() => void)[] = [];
  readonly #boxes: MessageBoxes;
  #lock: InstanceLock | undefined;
  #browser: Browser | undefined;
  #window: AppWindow | undefined;

  constructor(options: AppOptions) {
    super();
    this.#options = options;
    this.#boxes = new MessageBoxes(
      this.network,
      (url, isOpen) => this.#openOwnWindow(url, isOpen),
      (targetId) => this.#browser?.devTools.tell('Target.closeTarget', { targetId }),
    );
  }

  get #profile() {
    return join(this.#options.folder, 'profile');
  }

  /** True when this process is the only instance; else the running one got the arguments. */
  async requestSingleInstanceLock(args: string[]): Promise<boolean> {
    const { folder } = this.#options;
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    this.#lock = await takeInstanceLock(folder, args, (others) => {
      // Whoever listens does so once the modules are loaded.
      void this.network.opened.then(() => this.emit('second-instance', others));
    });
    return this.#lock !== undefined;
  }

  /** Starts the browser with the window, whose page comes once the network is open. */
  async openWindow(
    src: string,
    options: WindowOptions,
    size: { width: number; height: number } | undefined,
  ): Promise<AppWindow> {
    const { name, relaxed } = this.#options;
    this.proxyPort = await this.#proxy.start();
    const browser = launchChromium({
      ...(await prepareProfile(this.#profile)),
      name,
      src,
      size,
      proxyPort: this.proxyPort,
      relaxed,
    });
    this.#browser = browser;
    const { devTools } = browser;
    const inspectors = new Set<string>();
    let userAgent = '';
    return new Promise((resolve, reject) => {
      const fail = async () =>
        reject(new Error(`${NO_WINDOW}\n${browser.program}: ${await browser.getLastOutput()}`));
      browser.process.on('error', fail);
      browser.process.on('exit', (code, signal) => {
        void fail();
        if (this.isEnding) return;
        if (code || signal) this.emit('child-gone', 'browser', signal ? 'killed' : `exit code ${code}`);
        this.#windowClosed();
      });
      devTools.on('Target.attachedToTarget', ({ sessionId, targetInfo: { targetId, type, url } }) => {
        if (type === 'page' && !this.#window) {
          this.#window = new AppWindow(devTools, targetId, sessionId, { ...options, userAgent });
          this.network.windowFrame = targetId;
          resolve(this.#window);
        } else if (type === 'page' && !url.startsWith('devtools:')) {
          // No other window may open here; what a click still made is closed before it loads anything.
          if (!this.#boxes.adopt(targetId, url || this.#window!.takeOpenedAddress())) {
            devTools.tell('Target.closeTarget', { targetId });
            return;
          }
        }
        devTools.tell('Runtime.runIfWaitingForDebugger', undefined, sessionId);
      });
      devTools.on('Target.targetCreated', ({ targetInfo: { targetId, url } }) => {
        if (!url.startsWith('devtools:')) return;
        if (options.hasDevTools) {
          inspectors.add(targetId);
          this.emit('dev-tools', true);
        } else devTools.tell('Target.closeTarget', { targetId });
      });
      devTools.on('Target.detachedFromTarget', ({ targetId }) => {
        if (targetId) this.#boxes.windowClosed(targetId);
      });
      devTools.on('Target.targetDestroyed', ({ targetId }) => {
        if (inspectors.delete(targetId)) this.emit('dev-tools', false);
        this.#boxes.windowClosed(targetId);
        if (this.#window?.target === targetId) this.#windowClosed();
      });
      this.network.attach(devTools);
      watchDownloads(devTools, (download) => this.emit('download-ended', download));
      devTools.tell('Target.setDiscoverTargets', { discover: true });
      // Asked for before there is a window, which then has to wait for nothing.
      devTools.send('Browser.getVersion').then((version) => {
        const { product } = version;
        if (Number.parseInt(product.replace(/^.*\//, ''), 10) < MIN_BROWSER_VERSION) {
          // The next start takes the one that was installed in its place.
          forgetProfileBrowser(this.#profile);
          reject(
            new Error(`Install Chromium ${MIN_BROWSER_VERSION} or newer: ${browser.program} is ${product}.`),
          );
          return;
        }
        userAgent = `${version.userAgent} ${options.userAgent}`;
        devTools.tell('Target.setAutoAttach', {
          autoAttach: true,
          waitForDebuggerOnStart: true,
          flatten: true,
        });
        rememberProfileBrowser(this.#profile, browser.program);
      }, fail);
    });
  }

  /** Deletes a folder of the browser's profile, or all of it, once the browser has ended. */
  deleteAtNextStart(folder = ''): void {
    deleteAtNextStart(this.#profile, folder);
  }

  setProxy(route: ProxyRoute): void {
    this.#proxy.setRoute(route);
  }

  showMessageBox(box: MessageBox): Promise<number> {
    return this.#boxes.show(box);
  }

  /** Steps that run when the program is asked to quit, in the order in which they were added. */
  onQuit(step: () => void): void {
    this.#quitSteps.push(step);
  }

  async quit(): Promise<void> {
    if (this.isEnding) return;
    this.isEnding = true;
    for (const step of this.#quitSteps)
      try {
        step();
      } catch (error) {
        process.emit('uncaughtException', error as Error);
      }
    await this.#end(PROGRAM_TIMEOUT);
    process.exit();
  }

  /** Ends this process after a start that has failed. */
  async fail(): Promise<void> {
    this.isEnding = true;
    await this.#end(PROGRAM_TIMEOUT);
    process.exit(1);
  }

  /**
   * Ends this process without its quit steps, and starts the program again. Whoever watches over it may do that
   * instead: ORVEL_RESTART_CODE is the exit code by which this process then asks for it.
   */
  async restart(beforeStart: () => void | Promise<void> = () => {}): Promise<void> {
    if (this.isEnding) return;
    this.isEnding = true;
    await this.#end(RESTART_TIMEOUT);
    await beforeStart();
    const { ORVEL_RESTART_CODE } = process.env;
    if (ORVEL_RESTART_CODE) process.exit(Number(ORVEL_RESTART_CODE));
    const [program = '', ...args] = this.#options.command;
    spawn(program, [...args, ...process.argv.slice(2)], {
      stdio: 'inherit',
      detached: true,
    });
    process.exit();
  }

  async #end(timeout: number): Promise<void> {
    this.#lock?.stopReceiving();
    const browser = this.#browser?.process;
    await Promise.race([this.#window?.waitForWrites(), wait(WRITES_TIMEOUT)]);
    if (browser?.pid && browser.exitCode === null && browser.signalCode === null) {
      const timer = setTimeout(() => killBound(browser), BROWSER_TIMEOUT);
      const ended = new Promise((resolve) => browser.once('exit', resolve));
      this.#browser?.devTools.tell('Browser.close');
      await ended;
      clearTimeout(timer);
    }
    // What can't be done now is left to the next start.
    if (browser) await takeProfileBack(this.#profile).catch(() => {});
    await endBoundPrograms(timeout);
    this.#lock?.release();
  }

  #windowClosed(): void {
    if (this.isEnding || !this.#window || this.#window.isClosed) return;
    this.#window.markClosed();
    this.emit('all-windows-closed');
  }

  /**
   * The page opens the window at once. While it hangs, a second browser does: one that is started with the profile
   * of a running one hands its address over and ends.
   */
  #openOwnWindow(url: string, isOpen: () => boolean): void {
    const openBeside = () => {
      if (isOpen() || this.isEnding || !this.#browser) return;
      const { program, profile } = this.#browser;
      const args = [`--user-data-dir=${profile}`, `--app=${url}`, ...startSwitches(process.getuid?.())];
      spawnBound(program, args, { stdio: 'ignore' }).on('error', () => {});
    };
    if (this.#window?.openOwnWindow(url)) setTimeout(openBeside, PAGE_TIMEOUT);
    else openBeside();
  }
}
