import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startDesktop } from '../testing/startDesktop.ts';
import { startDisplay } from '../testing/startDisplay.ts';

/** The time from the start of the program until its page runs, beside a bare browser window with such a page. */
const ROUNDS = 7;
const display = await startDisplay();
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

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

const end = async (program: ChildProcess) => {
  program.kill();
  await once(program, 'exit');
};

const bareFolder = mkdtempSync(join(tmpdir(), 'orvel-bare-'));
const startBare = async () => {
  const startedAt = performance.now();
  const args = [`--user-data-dir=${bareFolder}`, '--no-first-run', `--app=http://127.0.0.1:${port}/`];
  const program = spawn('chromium', process.getuid?.() === 0 ? ['--no-sandbox', ...args] : args, {
    env: { ...process.env, DISPLAY: display.name },
    stdio: 'ignore',
  });
  await once(server, 'ready');
  const time = performance.now() - startedAt;
  await end(program);
  return time;
};

const first = await startDesktop({ display });
await first.run(() => 1);
const startOurs = async () => {
  const desktop = await startDesktop({ display, folder: first.folder, args: [] });
  await desktop.run(() => 1);
  const time = desktop.getLoadTime();
  await desktop.stop();
  return time;
};
await end(first.process);
await startBare();

const ours: number[] = [];
const bare: number[] = [];
for (let round = 0; round < ROUNDS; round += 1) {
  ours.push(await startOurs());
  bare.push(await startBare());
}
const [a, b] = [median(ours), median(bare)];
console.log(
  `start of the window: ${a.toFixed(0)} ms, bare browser ${b.toFixed(0)} ms, ratio ${(a / b).toFixed(2)}`,
);

await first.stop();
server.close();
display.stop();
rmSync(bareFolder, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 });
