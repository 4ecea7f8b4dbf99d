import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { type WebSocket, WebSocketServer } from 'ws';
import { readLines } from './readLines.ts';
import { spawnBound } from './spawnBound.ts';
import type { Display } from './startDisplay.ts';

const DIST = join(import.meta.dirname, '../dist');

/** A Node script as a program without an ending, whose kind Node can't tell. */
export const nodeProgram = (script: string) =>
  `#!/bin/sh\nexec node --input-type=commonjs -e '${script}' -- "$@"\n`;

const SERVE_DAEMON =
  'require("http").createServer((_, answer) => answer.end(`{"version":"3.0.0"}`)).listen(21325, "127.0.0.1")';
const SERVE_TOR = `require("net")
  .createServer((socket) => socket.end("HTTP/1.0 501 Tor is not an HTTP Proxy\\r\\n\\r\\n"))
  .listen(9050, "127.0.0.1")`;
const IGNORE_END = 'process.on("SIGTERM", () => {});';

/** Programs that answer like the real ones and do nothing else; the stubborn one doesn't end when asked to. */
export const IDLE_DAEMON = nodeProgram(SERVE_DAEMON);
export const IDLE_TOR = nodeProgram(SERVE_TOR);
export const STUBBORN_DAEMON = nodeProgram(IGNORE_END + SERVE_DAEMON);

/** Programs of the system that a test must never start for real; each notes how it was called. */
const SYSTEM_PROGRAMS = ['xdg-open', 'xdg-mime', 'pkexec', 'notify-send'];

/** The page's side of \`run\`: scripts come as files, because the content policy allows no others. */
const DRIVER = (port: number) => `
const socket = new WebSocket('ws://127.0.0.1:${port}');
socket.onmessage = async ({ data }) => {
  const { id, args } = JSON.parse(data);
  try {
    const { default: run } = await import('/js/run-' + id + '.js');
    const result = await run(...args);
    socket.send(JSON.stringify({ id, result }));
  } catch (error) {
    socket.send(JSON.stringify({ id, error: String(error) }));
  }
};`;

const PAGE =
  '<!doctype html><title>A page</title><script type="module" src="/js/driver.js"></script><body></body>';

export interface DesktopOptions {
  display: Display;
  /** The development program takes its page from a server at port 8000, which the test has to start. */
  program?: 'orvel.js' | 'orvel-dev.js';
  args?: string[];
  env?: NodeJS.ProcessEnv;
  /** Where the system's programs lie, if not in their usual places. */
  path?: string;
  /** The settings before the start. */
  settings?: unknown;
  /** Files of the page, by their path. */
  files?: Record<string, string>;
  /** Programs in place of the shipped ones, by their path below "bin"; the daemon is an idle one otherwise. */
  programs?: Record<string, string | undefined>;
  /** Goes on in the folder of an earlier start. */
  folder?: string;
}

export interface Desktop {
  process: ChildProcess;
  folder: string;
  lines: string[];
  /** Milliseconds from the start until the page's script ran. */
  getLoadTime(): number;
  /** Runs a function in the page; it sees nothing but its arguments. */
  run<T, A extends unknown[]>(script: (...args: A) => T, ...args: A): Promise<Awaited<T>>;
  /** Runs a function that leads to another page, and waits for that. */
  leave<A extends unknown[]>(script: (...args: A) => unknown, ...args: A): Promise<void>;
  /** Waits for a line of the log. */
  logged(text: string | RegExp, count?: number, timeout?: number): Promise<void>;
  /** Replaces a file of its folder. */
  overwrite(path: string, content: string): void;
  /** How a program of the system was called so far, one line a call. */
  calls(program: string): string[];
  /** Starts the program a second time beside this one. */
  startAgain(...args: string[]): Promise<string>;
  /** Waits until it has ended. */
  ended(): Promise<void>;
  stop(signal?: NodeJS.Signals): Promise<void>;
}

export const until = async <T>(
  what: string,
  check: () => T | Promise<T>,
  timeout = 15_000,
): Promise<NonNullable<T>> => {
  for (const end = Date.now() + timeout; Date.now() < end; await wait(50)) {
    const result = await check();
    if (result) return result;
  }
  throw new Error(`Waited in vain for ${what}`);
};

/** Puts a copy of the built program with a page of the test's own into a new folder and starts it there. */
export const startDesktop = async (options: DesktopOptions): Promise<Desktop> => {
  const { display, args = ['--log-level=debug'], env: extra, settings, files = {}, programs = {} } = options;
  const folder = options.folder ?? mkdtempSync(join(tmpdir(), 'orvel-desktop-'));
  const write = (path: string, content: string, mode = 0o644) => {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), content);
    chmodSync(join(folder, path), mode);
  };

  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  await once(server, 'listening');
  let page: WebSocket | undefined;
  const answers = new Map<
    number,
    { socket: WebSocket; resolve: (answer: { result?: unknown; error?: string }) => void }
  >();
  let loads = 0;
  let startedAt = 0;
  let loadTime = 0;
  server.on('connection', (socket) => {
    loads += 1;
    loadTime ||= performance.now() - startedAt;
    page = socket;
    socket.on('close', () => {
      if (page === socket) page = undefined;
      for (const { socket: asked, resolve } of answers.values())
        if (asked === socket) resolve({ error: 'The page is gone' });
    });
    socket.on('message', (data) => {
      const answer = JSON.parse(String(data));
      answers.get(answer.id)?.resolve(answer);
      answers.delete(answer.id);
    });
  });

  if (!options.folder) cpSync(DIST, folder, { recursive: true });
  write('build/index.html', PAGE);
  write('build/js/driver.js', DRIVER((server.address() as AddressInfo).port));
  for (const [path, content] of Object.entries(files)) write(join('build', path), content, 0o755);
  for (const [path, content] of Object.entries({ 'bridge/brenikd': IDLE_DAEMON, ...programs }))
    if (content !== undefined) write(join('build/static/bin', path), content, 0o755);
  for (const name of SYSTEM_PROGRAMS)
    write(
      join('path', name),
      `#!/bin/sh\necho "$*" >> "${folder}/${name}.calls"\nexit \${FAKE_EXIT:-0}\n`,
      0o755,
    );
  if (settings) write('config/orvel/settings.json', JSON.stringify(settings));

  const env = {
    ...process.env,
    DISPLAY: display.name,
    HOME: folder,
    XDG_CONFIG_HOME: join(folder, 'config'),
    XDG_DATA_HOME: join(folder, 'data'),
    PATH: `${join(folder, 'path')}:${options.path ?? process.env.PATH}`,
    ...extra,
  };
  const start = (programArgs: string[]) =>
    spawnBound(process.execPath, [join(folder, 'main', options.program ?? 'orvel.js'), ...programArgs], {
      cwd: folder,
      env,
      stdio: ['ignore', 'pipe', 'inherit'],
    });
  startedAt = performance.now();
  const child = start(args);
  const lines: string[] = [];
  let rest = '';
  child.stdout!.setEncoding('utf8').on('data', (text) => {
    const parts = (rest + text).split('\n');
    rest = parts.pop() ?? '';
    // biome-ignore lint/suspicious/noControlCharactersInRegex: the log's colours
    lines.push(...parts.map((line) => line.replace(/\x1b\[\d+m/g, '')));
  });

  let nextRun = 1;
  const hasEnded = () => child.exitCode !== null || child.signalCode !== null;
  const ended = async () => {
    await until('the end of the program', hasEnded);
  };
  const run: Desktop['run'] = async (script, ...values) => {
    const socket = await until('the page', () => page);
    const id = Date.now() * 100 + nextRun++;
    write(`build/js/run-${id}.js`, `export default ${script}`);
    const answer = new Promise<{ result?: unknown; error?: string }>((resolve) => {
      answers.set(id, { socket, resolve });
    });
    socket.send(JSON.stringify({ id, args: values }));
    const { result, error } = await answer;
    if (error) throw new Error(error);
    return result as never;
  };
  return {
    process: child,
    folder,
    lines,
    getLoadTime: () => loadTime,
    run,
    async leave(script, ...values) {
      const before = loads;
      await run(script, ...values).catch(() => {});
      await until('the next page', () => loads > before);
    },
    async logged(text, count = 1, timeout = 15_000) {
      const matches = (line: string) => (typeof text === 'string' ? line.includes(text) : text.test(line));
      await until(`the line "${text}"`, () => lines.filter(matches).length >= count, timeout);
    },
    overwrite: (path, content) => {
      rmSync(join(folder, path), { force: true });
      write(path, content, 0o755);
    },
    calls: (name) => readLines(join(folder, `${name}.calls`)),
    async startAgain(...others) {
      const second = start(others);
      let output = '';
      second.stdout!.on('data', (text) => {
        output += text;
      });
      await once(second, 'exit');
      return output;
    },
    ended,
    async stop(signal = 'SIGTERM') {
      if (!hasEnded()) child.kill(signal);
      await ended();
      server.close();
      page?.terminate();
      if (!options.folder) rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
    },
  };
};
