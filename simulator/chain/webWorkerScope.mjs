// Runs in the thread, before the worker's program: makes it look like a web worker's global scope.
import { parentPort, workerData } from 'node:worker_threads';
import { WebSocket } from 'ws';

Object.assign(globalThis, {
  self: globalThis,
  WebSocket,
  onmessage: null,
  postMessage: (data) => parentPort.postMessage({ data }),
});
// A web worker outlives an error that nobody caught; its page hears of it.
process.on('uncaughtException', (error) =>
  parentPort.postMessage({ error: error?.message ?? String(error) }),
);

// Messages wait until the program has set its handler.
await import(`data:text/javascript,${encodeURIComponent(workerData)}`);
parentPort.on('message', (data) => globalThis.onmessage?.({ data }));
