/*
 * Measures how long the browser alone needs, as a baseline. A local server hands out a page whose
 * script requests `/ready`, and that request is passed on as a `ready` event which `startBare`
 * awaits. The event doesn't tell which window asked, so starts must run one after the other, and
 * `close` comes last.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findChromium } from '../shell/findChromium.ts';
import type { Display } from './startDisplay.ts';

/**
 * For an even count this is the upper of the middle two: 1, 2, 3, 4 gives 3. Needs at least one
 * value.
 */
export const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;

/**
 * The program must still be running, since an `exit` already emitted would never arrive here.
 */
export const end = async (program: ChildProcess) => {
  program.kill();
  await once(program, 'exit');
};

/** What a start is compared with: `startBare` gives the time until a bare browser window runs an empty page. */
export const createBareWindow = async (display: Display) => {
  const server = createServer((request, response) => {
    response.setHeader('Content-Type', request.url === '/' ? 'text/html' : 'text/javascript');
    response.end(
      request.url === '/'
        ? '<!doctype html><title>A page</title><script type="module" src="/page.js"></script>'
        : 'fetch("/ready")',
    );
    if (request.url === '/ready') server.emit('ready');
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;

  const bareFolder = mkdtempSync(join(tmpdir(), 'orvel-bare-'));
  const startBare = async () => {
    const startedAt = performance.now();
    const args = [`--user-data-dir=${bareFolder}`, '--no-first-run', `--app=http://127.0.0.1:${port}/`];
    // Chromium refuses to run as root with its sandbox on.
    const program = spawn(findChromium()!, process.getuid?.() === 0 ? ['--no-sandbox', ...args] : args, {
      env: { ...process.env, DISPLAY: display.name },
      stdio: 'ignore',
    });
    await once(server, 'ready');
    const time = performance.now() - startedAt;
    // Waiting for the exit frees the profile folder for the next start; the time is already taken.
    await end(program);
    return time;
  };

  return {
    startBare,
    close: () => {
      server.close();
      rmSync(bareFolder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
    },
  };
};
