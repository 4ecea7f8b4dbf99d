import { fork } from 'node:child_process';
import { once } from 'node:events';
import { createRequire } from 'node:module';
import type { Socket } from 'node:net';
import { fileURLToPath, pathToFileURL } from 'node:url';

export interface ChainState {
  height: number;
  hash: string;
  pending: string[];
}

export interface StartedChain {
  port: number;
  url: string;
  state(coin: string): Promise<ChainState>;
  /** Does one thing to a coin's chain, such as `control('regtest', 'mine', 1)`. */
  control(coin: string, name: string, body?: unknown): Promise<ChainState>;
  stop(): Promise<void>;
}

/** Starts the chain servers as a program of their own, on a free port unless one is given. */
export const startChain = async ({ port = 0 }: { port?: number } = {}): Promise<StartedChain> => {
  const tsx = pathToFileURL(createRequire(import.meta.url).resolve('tsx')).href;
  const child = fork(fileURLToPath(new URL('./main.ts', import.meta.url)), ['--port', String(port)], {
    execArgv: ['--import', tsx],
    stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
  });
  let complaint = '';
  child.stderr!.setEncoding('utf8').on('data', (text) => {
    complaint += text;
    process.stderr.write(text);
  });
  const started = await new Promise<number>((resolve, reject) => {
    child.once('message', (message) => resolve((message as { port: number }).port));
    child.once('exit', () => reject(new Error(complaint || "The chain servers didn't start.")));
  });
  // Whoever forgets to stop the servers can still end: they end with it.
  child.unref();
  child.channel?.unref();
  (child.stderr as Socket).unref();
  const url = `http://127.0.0.1:${started}`;

  const ask = async (path: string, init?: RequestInit): Promise<ChainState> => {
    const response = await fetch(`${url}/${path}`, init);
    const body = (await response.json()) as ChainState & { error?: string };
    if (!response.ok) throw new Error(body.error);
    return body;
  };
  return {
    port: started,
    url,
    state: (coin) => ask(coin.toLowerCase()),
    control: (coin, name, body) =>
      ask(`${coin.toLowerCase()}/${name}`, { method: 'POST', body: JSON.stringify(body) }),
    stop: async () => {
      if (child.exitCode !== null || child.signalCode !== null) return;
      child.ref();
      const exited = once(child, 'exit');
      child.kill('SIGTERM');
      await exited;
    },
  };
};
