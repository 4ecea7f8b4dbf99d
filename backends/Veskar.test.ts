/*
 * Tests the client side of the worker channel against a fake worker, and the texts of its errors.
 * The fake records what is posted to it and lets the test speak as the worker, so the order of
 * messages is fully in the test's hands. Requests are matched to replies by id, while messages
 * with id -1 belong to no request: the handshake and the events.
 */
import { expect, test, vi } from 'vitest';
import { CustomError } from './CustomError.ts';
import { Veskar } from './Veskar.ts';

/** A worker whose side is played by the test. */
const fakeWorker = ({ silent = false } = {}) => {
  const worker = {
    posted: [] as { id?: number; type: string; payload?: unknown }[],
    onmessage: null as ((event: { data?: unknown }) => void) | null,
    onerror: null as ((event: object) => void) | null,
    postMessage: (message: never) => worker.posted.push(message),
    terminate: vi.fn(),
    say: (data?: unknown) => worker.onmessage?.({ data }),
  };
  // The handshake answer waits for a microtask, because the client can set onmessage only after
  // the factory has returned the worker. A silent worker never answers.
  if (!silent) queueMicrotask(() => worker.say({ id: -1, type: 'm_handshake' }));
  return worker;
};

const link = (create: () => unknown, timeout?: number) => {
  const workers: ReturnType<typeof fakeWorker>[] = [];
  const factory = () => {
    const worker = create() as ReturnType<typeof fakeWorker>;
    // Keeps every worker that was created, so a test can see how many there were and speak for
    // each.
    workers.push(worker);
    return worker as unknown as Worker;
  };
  return {
    workers,
    veskar: new Veskar({ name: 'BTC', worker: factory, server: ['http://server'], timeout }),
  };
};

test('requests that come while the worker starts wait for it and go in their order', async () => {
  const { veskar, workers } = link(fakeWorker);
  const [info, hash] = [veskar.getInfo(), veskar.getBlockHash(7)];
  // Three messages: the handshake and the two requests. Both requests share one worker although
  // neither waited for the other.
  await vi.waitFor(() => expect(workers[0]?.posted).toHaveLength(3));
  expect(workers).toHaveLength(1);
  expect(workers[0]!.posted).toEqual([
    { type: 'm_handshake', settings: { name: 'BTC', server: ['http://server'] } },
    { id: 0, type: 'm_get_info' },
    { id: 1, type: 'm_get_block_hash', payload: 7 },
  ]);

  // An empty message and a reply to an unknown id must be ignored without disturbing the open
  // requests. The real replies then come in reverse order, so only their ids can match them.
  workers[0]!.say();
  workers[0]!.say({ id: 9, type: 'r_info', payload: 'nobody asked' });
  workers[0]!.say({ id: 1, type: 'r_get_block_hash', payload: 'hash' });
  workers[0]!.say({
    id: 0,
    type: 'r_error',
    payload: { code: 'veskar/connect', message: 'All backends are down' },
  });
  await expect(hash).resolves.toBe('hash');
  await expect(info).rejects.toMatchObject({ code: 'veskar/connect', message: 'All backends are down' });
});

test('a worker that stays silent is ended, and the next request starts another one', async () => {
  let silent = true;
  // The wait is cut to 20 ms to keep the test short. The flag is read anew for each worker, so the
  // second one can answer.
  const { veskar, workers } = link(() => fakeWorker({ silent }), 20);
  await expect(veskar.getInfo()).rejects.toMatchObject({
    code: 'veskar/worker_timeout',
    message: 'Worker timeout',
  });
  expect(workers[0]!.terminate).toHaveBeenCalled();
  silent = false;
  const info = veskar.getInfo();
  // The second worker's first request has id 0.
  await vi.waitFor(() => expect(workers[1]?.posted.at(-1)).toEqual({ id: 0, type: 'm_get_info' }));
  workers[1]!.say({ id: 0, type: 'r_info', payload: 'info' });
  await expect(info).resolves.toBe('info');
});

test('an error of the worker fails all that was asked of it, and so does its end', async () => {
  const { veskar, workers } = link(fakeWorker);
  const first = [veskar.getInfo(), veskar.getInfo()];
  await vi.waitFor(() => expect(workers[0]?.posted).toHaveLength(3));
  workers[0]!.onerror?.({ message: 'oh', lineno: 3, filename: 'w.js' });
  for (const request of first) {
    await expect(request).rejects.toMatchObject({
      code: 'veskar/worker_runtime',
      message: 'Worker runtime error: Line 3 in w.js: oh',
    });
  }
  const last = veskar.getInfo();
  // The worker is still the first one and the ids go on at 2: a runtime error fails the open
  // requests but doesn't replace the worker.
  await vi.waitFor(() => expect(workers[0]!.posted.at(-1)).toMatchObject({ id: 2 }));
  // Not awaited before the disposal, so this request may not have been posted yet. It must fail
  // with the same message all the same.
  const hardlyAsked = veskar.getInfo();
  veskar.dispose('enough');
  for (const request of [last, hardlyAsked]) {
    await expect(request).rejects.toMatchObject({ code: 'veskar/worker_runtime', message: 'enough' });
  }
  expect(workers[0]!.terminate).toHaveBeenCalled();
});

test('a client that is disposed while its worker starts leaves neither behind', async () => {
  // Without a handshake the request is still waiting for the worker when the client is disposed.
  // It must be rejected and the half-started worker ended.
  const { veskar, workers } = link(() => fakeWorker({ silent: true }));
  const info = veskar.getInfo();
  veskar.dispose();
  await expect(info).rejects.toMatchObject({ code: 'veskar/worker_runtime' });
  expect(workers[0]!.terminate).toHaveBeenCalled();
});

// A factory that returns nothing counts as an invalid worker, while a missing factory or a plain
// path counts as none found.
test.each([
  [() => undefined, 'worker_invalid'],
  [undefined, 'worker_not_found'],
  ['/worker.js', 'worker_not_found'],
])('%s gives no worker', async (worker, code) => {
  const veskar = new Veskar({ name: 'BTC', worker: worker as never, server: [] });
  await expect(veskar.getInfo()).rejects.toMatchObject({ code: `veskar/${code}` });
  // Disconnecting still succeeds when there was never a worker.
  await expect(veskar.disconnect()).resolves.toBe(true);
});

test('what the worker reports is emitted', async () => {
  const { veskar, workers } = link(fakeWorker);
  const heard: unknown[] = [];
  veskar.on('connected', () => heard.push('connected'));
  veskar.on('disconnected', () => heard.push('disconnected'));
  veskar.on('fiatRates', (rates) => heard.push(rates));
  // Starts the worker without a request; before this there would be no workers[0] to speak for.
  await veskar.getWorker();
  workers[0]!.say({ id: -1, type: 'r_connected' });
  // The type inside the payload becomes the event's name, and the inner payload is what listeners
  // receive.
  workers[0]!.say({
    id: -1,
    type: 'r_notification',
    payload: { type: 'fiatRates', payload: { rates: { usd: 1 } } },
  });
  workers[0]!.say({ id: -1, type: 'r_disconnected', payload: { wasLost: true } });
  // An unknown type must neither throw nor reach a listener.
  workers[0]!.say({ id: -1, type: 'r_unheard_of' });
  expect(heard).toEqual(['connected', { rates: { usd: 1 } }, 'disconnected']);
});

// In the first row the prefix isn't doubled, and "+type" is appended to the code's own text,
// giving "Invalid parameter: type". The last row uses a name that every object inherits: a lookup
// that didn't ask for own keys would find a function instead of no text.
test.each([
  ['veskar/invalid_param', '+type', 'veskar/invalid_param', 'Invalid parameter: type'],
  ['connect', 'All backends are down', 'veskar/connect', 'All backends are down'],
  ['websocket_error_message', undefined, 'veskar/websocket_error_message', 'Message not set'],
  ['worker_timeout', '', 'veskar/worker_timeout', 'Worker timeout'],
  [undefined, 'why', undefined, 'why'],
  ['constructor', '', 'veskar/constructor', 'Message not set'],
])('an error of code %s with "%s"', (code, message, expectedCode, expectedMessage) => {
  const error = new CustomError(code, message);
  expect([error.code, error.message]).toEqual([expectedCode, expectedMessage]);
});
