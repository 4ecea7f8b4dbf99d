import { fileURLToPath } from 'node:url';
import { Worker as Thread } from 'node:worker_threads';
import { buildSync } from 'esbuild';
import { WebSocket } from 'ws';

const programs = new Map<string, string>();

/** The program as one script: a thread that has to load TypeScript by itself takes ten times as long. */
const bundle = (url: string): string => {
  let program = programs.get(url);
  if (!program) {
    const options = { bundle: true, write: false, format: 'esm', platform: 'browser' } as const;
    program = buildSync({ ...options, entryPoints: [fileURLToPath(url)] }).outputFiles[0]!.text;
    programs.set(url, program);
  }
  return program;
};

/** A web worker on a thread of Node, as far as module workers with messages go. */
class WebWorker {
  onmessage: ((event: { data: unknown }) => void) | null = null;
  onerror: ((event: { message: string; filename: string; lineno: number }) => void) | null = null;
  readonly #thread: Thread;

  constructor(url: URL | string) {
    const filename = String(url);
    const fail = (message: string) => this.onerror?.({ message, filename, lineno: 0 });
    this.#thread = new Thread(new URL('./webWorkerScope.mjs', import.meta.url), {
      workerData: bundle(filename),
    });
    this.#thread.on('message', (message: { data?: unknown; error?: string }) => {
      if (message.error === undefined) this.onmessage?.({ data: message.data });
      else fail(message.error);
    });
    this.#thread.on('error', (error) => fail((error as Error).message));
  }

  postMessage(data: unknown): void {
    this.#thread.postMessage(data);
  }

  terminate(): void {
    void this.#thread.terminate();
  }
}

/** Gives Node the `Worker` and the `WebSocket` that pages have, for tests of what runs in pages. */
export const useWebWorkers = (): void => {
  Object.assign(globalThis, { Worker: WebWorker, WebSocket });
};
