import { EventEmitter } from 'node:events';
import type { Protocol } from 'devtools-protocol';
import type { DevTools } from './DevTools.ts';
import { getSystemLanguages } from './getSystemLanguages.ts';
import { grantPermissions } from './grantPermissions.ts';
import { ipc } from './ipc.ts';
import { exposeApi, type PageApi } from './page/exposeApi.ts';
import { type GuardMessage, type GuardOptions, guardPage } from './page/guardPage.ts';
import { replaceOpen } from './page/replaceOpen.ts';
import { type MenuEntry, showMenu } from './page/showMenu.ts';
import { tellLanguages } from './page/tellLanguages.ts';

export interface Bounds {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface WindowOptions {
  title: string;
  /** What the page learns of its browser. */
  userAgent: string;
  minimum: { width: number; height: number };
  api: PageApi;
  /** Opens the browser's developer tools with their usual keys. */
  hasDevTools: boolean;
}

export interface ConsoleMessage {
  level: 'debug' | 'info' | 'warn' | 'error';
  text: string;
  source: string;
  line: number;
}

interface WindowEvents {
  closed: [];
  focus: [];
  blur: [];
  maximize: [];
  unmaximize: [];
  moved: [];
  navigate: [url: string];
  loaded: [];
  'load-failed': [url: string, code: number, description: string];
  gone: [reason: string];
  /** With the time when it last could have answered. */
  unresponsive: [since: number];
  responsive: [];
  console: [message: ConsoleMessage];
  'open-window': [url: string];
  'context-menu': [menu: { isEditable: boolean; hasSelection: boolean; x: number; y: number }];
  quit: [];
}

type EditCommand = 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll';
export type WindowRole = EditCommand | 'minimize' | 'quit';

const WORLD = 'orvel-shell';
const BINDING = 'orvelShell';

const BROWSER_KEYS = [
  ...['A', 'C', 'V', 'Shift+V', 'X', 'Z', 'Shift+Z', 'Y'].map((key) => `Ctrl+${key}`),
  ...['W', 'R', 'Shift+R', '0', '+', 'Shift++', '=', '-'].map((key) => `Ctrl+${key}`),
  'F11',
];
const DEV_TOOLS_KEYS = ['F12', 'Ctrl+Shift+I', 'Ctrl+Shift+J', 'Ctrl+Shift+C'];

/** The page holds the one lock while it writes to its database, the other while a new page would break off its work. */
const WRITE_LOCK = 'unsaved-changes';
const WORK_LOCK = 'unfinished-work';

const POLL = 500;
const HEARTBEAT = 1000;
const HEARTBEAT_TIMEOUT = 2000;

/** The browser's own numbers for the failures that a person meets. */
const LOAD_ERRORS: Record<string, number> = {
  ERR_FAILED: -2,
  ERR_ABORTED: -3,
  ERR_TIMED_OUT: -7,
  ERR_BLOCKED_BY_CLIENT: -20,
  ERR_CONNECTION_RESET: -101,
  ERR_CONNECTION_REFUSED: -102,
  ERR_NAME_NOT_RESOLVED: -105,
  ERR_INTERNET_DISCONNECTED: -106,
};

const CONSOLE_LEVELS: Record<string, ConsoleMessage['level']> = {
  debug: 'debug',
  verbose: 'debug',
  warning: 'warn',
  error: 'error',
  assert: 'error',
};

/** A function as a script for the page, which calls it with the given values. */
const scriptOf = <T extends unknown[]>(run: (...values: T) => void, ...values: T): string =>
  `(${run})(${values.map((value) => JSON.stringify(value)).join(',')})`;

const describe = ({ value, description, unserializableValue }: Protocol.Runtime.RemoteObject): string =>
  typeof value === 'object'
    ? JSON.stringify(value)
    : `${value ?? unserializableValue ?? description ?? 'undefined'}`;

/** An error's own fields are none that JSON sees. */
const withErrors = (_key: string, value: unknown) =>
  value instanceof Error ? { ...value, name: value.name, message: value.message } : value;

/** The application's one window: the browser's application window with a desktop program's manners. */
export class AppWindow extends EventEmitter<WindowEvents> {
  /** The page's address. */
  url = '';
  /** The bounds when the window was last seen; they outlive it. */
  bounds: Bounds = { x: 0, y: 0, width: 0, height: 0 };
  isClosed = false;
  /** Done when everything that keeps the page apart stands; no page may be answered before. */
  readonly prepared: Promise<void>;

  readonly #devTools: DevTools;
  /** The browser's name for the window. */
  readonly target: string;
  readonly #session: string;
  readonly #options: WindowOptions;
  #windowId = 0;
  #state: Protocol.Browser.WindowState = 'normal';
  #guard: number | undefined;
  #keys: Readonly<Record<string, WindowRole>> = {};
  #timers: NodeJS.Timeout[] = [];
  #isBeating = false;
  #opened = '';
  /** Sizes below the minimum that were corrected once. */
  readonly #corrected = new Set<string>();
  readonly #ownWindows = new Set<string>();

  constructor(devTools: DevTools, target: string, session: string, options: WindowOptions) {
    super();
    this.#devTools = devTools;
    this.target = target;
    this.#session = session;
    this.#options = options;
    this.#listen();
    this.prepared = this.#prepare();
    // The preparation fails when the window is closed at once, which may be before anyone waits for it.
    this.prepared.catch(() => {});
  }

  /** The size of the screen that shows the window. */
  async getDisplaySize(): Promise<{ width: number; height: number }> {
    const { result } = await this.#devTools.send(
      'Runtime.evaluate',
      { expression: '({ width: screen.width, height: screen.height })', returnByValue: true },
      this.#session,
    );
    return result.value;
  }

  /** Sets the size as far as the screen has room for it: it may be another one than last time. */
  async setSize(wantedWidth: number, wantedHeight: number): Promise<void> {
    const [screen] = await Promise.all([this.getDisplaySize(), this.prepared]);
    const { minimum } = this.#options;
    const width = Math.max(Math.min(wantedWidth, screen.width), minimum.width);
    const height = Math.max(Math.min(wantedHeight, screen.height), minimum.height);
    if (this.bounds.width === width && this.bounds.height === height) return;
    await this.#devTools.send('Browser.setWindowBounds', {
      windowId: this.#windowId,
      bounds: { width, height },
    });
    this.bounds = { ...this.bounds, width, height };
  }

  load(url: string): void {
    this.#devTools.tell('Page.navigate', { url }, this.#session);
  }

  /** Sends an event to the page; one that isn't there doesn't get it. */
  send(channel: string, ...values: unknown[]): void {
    this.#answer({ channel, values });
  }

  /** Restores the window when it is minimised, and brings it to the front. */
  focus(): void {
    if (this.#state === 'minimized')
      this.#devTools.tell('Browser.setWindowBounds', {
        windowId: this.#windowId,
        bounds: { windowState: 'normal' },
      });
    this.#devTools.tell('Target.activateTarget', { targetId: this.target });
  }

  /** Done when the page has stored all that it has begun to store, or is gone; never, while it hangs. */
  waitForWrites(): Promise<void> {
    return this.#waitForLock(WRITE_LOCK);
  }

  /** Done when another page may take this one's place, or it is gone. That can take as long as its user likes. */
  waitForWork(): Promise<void> {
    return this.#waitForLock(WORK_LOCK);
  }

  async #waitForLock(name: string): Promise<void> {
    if (this.isClosed || this.#guard === undefined) return;
    const expression = `navigator.locks.request('${name}', () => {})`;
    await this.#devTools
      .send('Runtime.evaluate', { expression, contextId: this.#guard, awaitPromise: true }, this.#session)
      .catch(() => {});
  }

  /** Closes it as its own button does. */
  close(): void {
    this.#devTools.tell('Target.closeTarget', { targetId: this.target });
  }

  setColorScheme(scheme: 'light' | 'dark' | 'system'): void {
    const features = scheme === 'system' ? [] : [{ name: 'prefers-color-scheme', value: scheme }];
    this.#devTools.tell('Emulation.setEmulatedMedia', { features }, this.#session);
  }

  /** Keys beyond the browser's own, each with what it does. */
  setKeys(keys: Readonly<Record<string, WindowRole>>): void {
    this.#keys = keys;
  }

  showMenu(entries: (MenuEntry | 'separator')[], x: number, y: number): void {
    this.#runInGuard(scriptOf(showMenu, entries, x, y, BINDING));
  }

  run(role: string): void {
    if (role === 'quit') this.emit('quit');
    else if (role === 'minimize')
      this.#devTools.tell('Browser.setWindowBounds', {
        windowId: this.#windowId,
        bounds: { windowState: 'minimized' },
      });
    else
      this.#devTools.tell(
        'Input.dispatchKeyEvent',
        { type: 'rawKeyDown', key: 'Unidentified', commands: [role] },
        this.#session,
      );
  }

  /** Opens a window of the shell's own; false while there is no page that could. */
  openOwnWindow(url: string): boolean {
    if (this.#guard === undefined) return false;
    this.#ownWindows.add(url);
    const expression = `window.open(${JSON.stringify(url)}, '', 'popup,noopener,width=480,height=200')`;
    this.#devTools.tell(
      'Runtime.evaluate',
      { expression, contextId: this.#guard, userGesture: true },
      this.#session,
    );
    return true;
  }

  /** The address for which the page opened its last window, told once: the browser names it before the window. */
  takeOpenedAddress(): string {
    const url = this.#opened;
    this.#opened = '';
    return url;
  }

  /** The layer's own note that the window is no more. */
  markClosed(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    for (const timer of this.#timers) clearInterval(timer);
    this.emit('closed');
  }

  async #prepare(): Promise<void> {
    const { api, title, userAgent, hasDevTools } = this.#options;
    const guard: GuardOptions = {
      binding: BINDING,
      origin: api.origin,
      title,
      browserKeys: hasDevTools ? [...BROWSER_KEYS, ...DEV_TOOLS_KEYS] : BROWSER_KEYS,
      channels: [...Object.values(api.messages), ...Object.values(api.requests)],
    };
    const send: DevTools['send'] = (method, params) => this.#devTools.send(method, params, this.#session);
    // Sent all at once: waiting for each answer would delay the first page.
    const [{ windowId, bounds }] = await Promise.all([
      this.#devTools.send('Browser.getWindowForTarget', { targetId: this.target }),
      send('Emulation.setUserAgentOverride', { userAgent }),
      send('Page.enable'),
      send('Log.enable'),
      // Enabled before the binding is added, which otherwise is lost when the page changes its process.
      send('Runtime.enable'),
      send('Runtime.addBinding', { name: BINDING, executionContextName: WORLD }),
      send('Page.addScriptToEvaluateOnNewDocument', {
        source: scriptOf(guardPage, guard),
        worldName: WORLD,
        runImmediately: true,
      }),
      send('Page.addScriptToEvaluateOnNewDocument', {
        source: [
          scriptOf(replaceOpen),
          scriptOf(exposeApi, api),
          scriptOf(tellLanguages, api.origin, getSystemLanguages(process.env)),
        ].join(';'),
      }),
      grantPermissions(this.#devTools, api.origin),
    ]);
    this.#windowId = windowId;
    this.#keepBounds(bounds);
    this.#timers.push(
      setInterval(() => this.#poll(), POLL),
      setInterval(() => this.#checkHeart(), HEARTBEAT),
    );
  }

  #listen(): void {
    const on: DevTools['on'] = (method, listener) =>
      this.#devTools.on(method, (params, session) => {
        if (session === this.#session) listener(params, session);
      });
    on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return;
      this.url = frame.url + (frame.urlFragment ?? '');
      if (frame.unreachableUrl) void this.#reportFailure(frame.unreachableUrl);
      else this.emit('navigate', this.url);
    });
    on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === this.target) this.url = url;
    });
    on('Page.loadEventFired', () => {
      // The development program starts with a blank page, which nobody has to hear of.
      if (this.url.startsWith(`${this.#options.api.origin}/`)) this.emit('loaded');
    });
    on('Page.windowOpen', ({ url }) => {
      this.#opened = url;
      if (!this.#ownWindows.delete(url)) this.emit('open-window', url);
    });
    on('Inspector.targetCrashed', () => this.emit('gone', 'crashed'));
    on('Runtime.executionContextsCleared', () => {
      this.#guard = undefined;
    });
    on('Runtime.executionContextCreated', ({ context }) => {
      const { frameId } = context.auxData ?? {};
      if (context.name !== WORLD || frameId !== this.target) return;
      this.#guard = context.id;
    });
    on('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === BINDING) this.#receive(JSON.parse(payload));
    });
    on('Runtime.consoleAPICalled', ({ type, args, stackTrace }) => {
      const [frame] = stackTrace?.callFrames ?? [];
      this.emit('console', {
        level: CONSOLE_LEVELS[type] ?? 'info',
        text: args.map(describe).join(' '),
        source: frame?.url ?? '',
        line: (frame?.lineNumber ?? 0) + 1,
      });
    });
    on('Runtime.exceptionThrown', ({ exceptionDetails: { text, exception, url, lineNumber } }) =>
      this.emit('console', {
        level: 'error',
        text: `${text} ${exception?.description ?? ''}`.trim(),
        source: url ?? '',
        line: lineNumber + 1,
      }),
    );
    on('Log.entryAdded', ({ entry: { level, text, url, lineNumber } }) =>
      this.emit('console', {
        level: CONSOLE_LEVELS[level] ?? 'info',
        text,
        source: url ?? '',
        line: (lineNumber ?? 0) + 1,
      }),
    );
  }

  /** The browser shows a page of its own for what it couldn't load, and that page knows the reason. */
  async #reportFailure(url: string): Promise<void> {
    const expression = 'globalThis.loadTimeDataRaw?.errorCode';
    const { result } = await this.#devTools
      .send('Runtime.evaluate', { expression }, this.#session)
      .catch(() => ({ result: { value: undefined } }));
    const description = String(result.value ?? 'ERR_FAILED');
    this.emit('load-failed', url, LOAD_ERRORS[description] ?? -2, description);
  }

  #receive(message: GuardMessage): void {
    switch (message.type) {
      case 'message':
        ipc.receive(message.channel, message.values);
        break;
      case 'request':
        ipc.answer(message.channel, message.values).then(
          (value) => this.#answer({ id: message.id, values: value === undefined ? [] : [value] }),
          (error: Error) => this.#answer({ id: message.id, error: error.message }),
        );
        break;
      case 'open':
        this.emit('open-window', message.url);
        break;
      case 'key': {
        const role = this.#keys[message.key];
        if (role) this.run(role);
        break;
      }
      case 'role':
        this.run(message.role);
        break;
      case 'context-menu':
        this.emit('context-menu', message);
        break;
      default:
        this.emit(message.type);
    }
  }

  #answer(message: { id?: number; channel?: string; values?: unknown[]; error?: string }): void {
    this.#runInGuard(
      `document.dispatchEvent(new CustomEvent('orvel-answer', { detail: ${JSON.stringify(JSON.stringify(message, withErrors))} }))`,
    );
  }

  #runInGuard(expression: string): void {
    if (this.#guard !== undefined)
      this.#devTools.tell('Runtime.evaluate', { expression, contextId: this.#guard }, this.#session);
  }

  #keepBounds({ left = 0, top = 0, width = 0, height = 0, windowState = 'normal' }: Protocol.Browser.Bounds) {
    const previous = this.#state;
    this.#state = windowState;
    if (previous !== windowState) {
      if (windowState === 'maximized') this.emit('maximize');
      else if (previous === 'maximized') this.emit('unmaximize');
    }
    // A minimised window has no place of its own, one that fills the screen no size.
    if (windowState !== 'normal') return;
    const { x, y } = this.bounds;
    this.bounds = { x: left, y: top, width, height };
    if (this.#windowId && (x !== left || y !== top)) this.emit('moved');
  }

  async #poll(): Promise<void> {
    const { minimum } = this.#options;
    try {
      const { bounds } = await this.#devTools.send('Browser.getWindowBounds', { windowId: this.#windowId });
      const width = Math.max(bounds.width ?? 0, minimum.width);
      const height = Math.max(bounds.height ?? 0, minimum.height);
      const isTooSmall = width !== bounds.width || height !== bounds.height;
      const size = `${bounds.width}x${bounds.height}`;
      // A window manager that tiles gives its own size back at once, and that for ever.
      if (bounds.windowState === 'normal' && isTooSmall && !this.#corrected.has(size)) {
        this.#corrected.add(size);
        this.#devTools.tell('Browser.setWindowBounds', {
          windowId: this.#windowId,
          bounds: { width, height },
        });
      }
      this.#keepBounds({ ...bounds, width, height });
    } catch {
      // The window has just closed; its last bounds stay.
    }
  }

  #checkHeart(): void {
    if (this.#isBeating) return;
    this.#isBeating = true;
    const asked = Date.now();
    let isLate = false;
    const timer = setTimeout(() => {
      isLate = true;
      this.emit('unresponsive', asked);
    }, HEARTBEAT_TIMEOUT);
    this.#devTools
      .send('Runtime.evaluate', { expression: '1' }, this.#session)
      .catch(() => {})
      .finally(() => {
        clearTimeout(timer);
        this.#isBeating = false;
        if (isLate && !this.isClosed) this.emit('responsive');
      });
  }
}
