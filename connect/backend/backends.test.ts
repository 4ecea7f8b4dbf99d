/*
 * Drives the backends over real sockets against a simulated chain, and checks which server a coin
 * ends up with, what the host is told and how failures reach the callers. Tests open backends
 * through `start`, which collects the posted messages in `events`; `heard` shortens these for
 * comparison. One chain serves all tests, while backends and events are cleared after each. The
 * remembered servers in backends.ts outlive `dispose`, so each test works with coins of its own.
 */
import { type StartedChain, startChain, useWebWorkers } from '@orvel/simulator';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocketServer } from 'ws';
import type { AnyCoinInfo } from '../data/index.ts';
import type { CoreEventMessage, Payload } from '../message/index.ts';
import { dispose, findBackend, initBlockchain, isBackendSupported, setCustomBackend } from './index.ts';

let chain: StartedChain;
let events: CoreEventMessage[] = [];
beforeAll(async () => {
  useWebWorkers();
  chain = await startChain();
});
afterEach(() => {
  // Has to come before the events are emptied: ending a live backend posts Backend_Disconnected at
  // once, which would otherwise be counted in the next test.
  dispose();
  events = [];
});
afterAll(() => chain.stop());

/**
 * The copy keeps a message as it was when posted, even if the backend changes its coin or payload
 * later.
 */
const postMessage = (message: CoreEventMessage) => events.push(structuredClone(message));
/** The last part of each event's type, with its code if it has one. */
const heard = () =>
  events.map(({ type, payload }) => [type?.replace('blockchain-', ''), payload.code].join(' ').trim());
const eventually = (check: () => void) => vi.waitFor(check, 10_000);

/**
 * Servers that start with "/" are put on the simulator's address, others are taken as whole
 * addresses: BTC alone gives chain.url + "/btc". It reads `chain`, so it can only be called once
 * beforeAll has run.
 */
const coin = (shortcut: string, servers = [`/${shortcut.toLowerCase()}`], type = 'tallymoor') =>
  ({
    type: 'bitcoin',
    name: `${shortcut} coin`,
    shortcut,
    veskar: { type, url: servers.map((path) => (path.startsWith('/') ? chain.url + path : path)) },
  }) as AnyCoinInfo;
const start = (coinInfo: AnyCoinInfo) => initBlockchain(coinInfo, postMessage);

test('two callers share one backend, and neither is answered before its server has proved right', async () => {
  const btc = coin('BTC');
  const starting = start(btc);
  // The first start has already listed its backend, so this one gets it without waiting for the
  // connection. The request below is therefore made while the server is still unproved, and has to
  // wait for it.
  const second = await start(btc);
  const info = second.getNetworkInfo();
  expect(await starting).toBe(second);
  expect((await info).shortcut).toBe('BTC');
  expect(heard()).toEqual(['connect']);
  expect(events[0]!.payload).toMatchObject({
    url: `${chain.url}/btc`,
    coin: { shortcut: 'BTC' },
    blockHeight: 100,
  });
});

// Each row holds a shortcut, the path it is served at and the expected error code, undefined where
// the start succeeds. BCH is sent to the server of another coin, which has to be refused.
test.each<[string, string, string | undefined]>([
  ['BTG', '/btg', undefined],
  ['BCH', '/ltc', 'Backend_Invalid'],
  ['tXRP', '/txrp', undefined],
])('%s at %s ends with %s', async (shortcut, path, code) => {
  const started = start(coin(shortcut, [path], shortcut === 'tXRP' ? 'ripple' : undefined));
  if (code) await expect(started).rejects.toMatchObject({ code });
  else await started;
  expect(heard()).toEqual([code ? `error ${code}` : 'connect']);
  expect(Boolean(findBackend(`${shortcut} coin`))).toBe(!code);
});

test('a server that gives no information is ended, with the waiting requests', async () => {
  await chain.control('doge', 'fault', { fault: 'error', method: 'getInfo' });
  const doge = coin('DOGE');
  const starting = start(doge);
  // `start` lists the backend before it first waits, so it can be found here, and this request is
  // queued behind the failing getInfo.
  const request = findBackend(doge.name)!.estimateFee({ blocks: [1] });
  await expect(starting).rejects.toMatchObject({ message: 'The server has a fault.' });
  await expect(request).rejects.toMatchObject({ message: 'The server has a fault.' });
  expect(heard()).toEqual(['error Backend_Error']);
  // Works only if the failure took the old backend off the list; otherwise this would hand out the
  // dead one.
  await start(doge);
});

test.each([
  ['RVN', 'tallymoor', 'getInfo', 'error'],
  ['NMC', 'tallymoor', 'getInfo', 'reset'],
  ['XRP', 'ripple', 'server_info', 'error'],
])('%s passes over a %s server whose %s ends in %s', async (shortcut, type, method, fault) => {
  const path = shortcut.toLowerCase();
  await chain.control(path, 'fault', { fault, method });
  // The trailing slash makes a second address for the same coin, so there is somewhere to go on
  // to. The failed try isn't reported: the host hears a single connect.
  const backend = await start(coin(shortcut, [`/${path}`, `/${path}/`], type));
  expect((await backend.getNetworkInfo()).shortcut.toUpperCase()).toBe(shortcut);
  expect(heard()).toEqual(['connect']);
});

/** The address of a server that gives this reply to everything. */
const startParrot = async (data: object) => {
  // Port 0 lets the system choose a free one, which is known only after "listening"; that is why
  // the address is read last.
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 });
  onTestFinished(() => server.close());
  server.on('connection', (socket) =>
    socket.on('message', (text) => socket.send(JSON.stringify({ id: JSON.parse(String(text)).id, data }))),
  );
  await new Promise((resolve) => server.once('listening', resolve));
  return `ws://127.0.0.1:${(server.address() as { port: number }).port}`;
};

test('a server that names no coin is the wrong one', async () => {
  const started = start(coin('FTC', [await startParrot({ name: 'Nameless' })]));
  await expect(started).rejects.toMatchObject({ code: 'Backend_Invalid' });
  expect(heard()).toEqual(['error Backend_Invalid']);
});

test('a broadcast that is answered without an id has failed', async () => {
  // The reply names the right coin, so the start succeeds, but it holds nothing that could confirm
  // a transaction.
  const backend = await start(coin('VIA', [await startParrot({ shortcut: 'VIA' })]));
  await expect(backend.pushTransaction('00')).rejects.toThrow("didn't confirm the transaction");
});

test('a line that is closed for lack of use comes back to the same server, or to another when that is down', async () => {
  const dgb = coin('DGB', ['/dgb', '/dgb/']);
  const backend = await start(dgb);
  const { url } = await backend.getNetworkInfo();
  const comeBack = async () => {
    await findBackend(dgb.name)!.link.disconnect();
    // Until the ended backend is off the list, `start` would return it instead of connecting anew.
    await eventually(() => expect(findBackend(dgb.name)).toBeUndefined());
    return (await (await start(dgb)).getNetworkInfo()).url;
  };
  // A line that was closed, not lost, leaves its server preferred, so the next start returns to
  // it. Once that server refuses, the start has to move on to the other.
  expect(await comeBack()).toBe(url);
  await chain.control('dgb', 'fault', { fault: 'refuse' });
  expect(await comeBack()).not.toBe(url);
});

test('a lost line fails what waits, is told once, and the next start works', async () => {
  const ltc = coin('LTC');
  const backend = await start(ltc);
  await backend.subscribe();
  await chain.control('ltc', 'fault', { fault: 'silence', method: 'getBlockHash' });
  await chain.control('ltc', 'fault', { fault: 'reset', method: 'estimateFee' });
  await expect(backend.estimateFee({ blocks: [1] })).rejects.toMatchObject({
    code: 'veskar/websocket_runtime_error',
    message: `The connection to ${chain.url}/ltc was lost`,
  });
  // The request may fail before the backend has ended, so the event is waited for. The old backend
  // stays unusable afterwards; only a new start gives a working one.
  await eventually(() => expect(heard()).toEqual(['connect', 'error Backend_Disconnected']));
  expect(findBackend(ltc.name)).toBeUndefined();
  await expect(backend.getNetworkInfo()).rejects.toMatchObject({ code: 'Backend_Disconnected' });
  await start(ltc);
  expect(heard()).toHaveLength(3);
});

test('after a lost line the next start goes to another server, or back for good when that is down', async () => {
  const mona = coin('MONA', ['/mona', '/mona/']);
  const lose = async () => {
    const backend = await start(mona);
    const { url } = await backend.getNetworkInfo();
    await chain.control('mona', 'fault', { fault: 'reset', method: 'estimateFee' });
    await expect(backend.estimateFee({ blocks: [1] })).rejects.toThrow(/lost/);
    await eventually(() => expect(findBackend(mona.name)).toBeUndefined());
    return url;
  };
  // Losing the line turns the preferred server into the one to avoid, so the second start has to
  // pick the other. Together the two make up the whole list.
  const first = await lose();
  const second = await lose();
  expect([first, second].sort()).toEqual(mona.veskar!.url);
  // The second server is now the one to avoid, but the first refuses, so the start falls back on
  // it and prefers it again. `dispose` is no loss, so that preference lasts through the later
  // rounds.
  await chain.control('mona', 'fault', { fault: 'refuse' });
  // And stays there: the order is random where neither counts for more.
  for (let count = 0; count < 8; count++) {
    expect((await (await start(mona)).getNetworkInfo()).url).toBe(second);
    dispose();
  }
});

test("the user's servers are all kept when one of them works", async () => {
  const servers = [`${chain.url}/dash`, `${chain.url}/dash/`];
  const dash = coin('DASH', []);
  setCustomBackend(dash, { type: 'tallymoor', url: servers });
  const { url } = await (await start(dash)).getNetworkInfo();
  expect(events[0]!.payload.coin.veskar.url).toEqual([url]);
  dispose();

  // The connected coin names only the server in use. Had the user's own list been narrowed in the
  // same way, no server would be left to start with now.
  await chain.control('dash', 'fault', { fault: 'refuse' });
  await start(dash);
  expect(servers).toContain(url);
});

test("servers that the user names while another one is connected aren't forgotten", async () => {
  const game = coin('GAME');
  const starting = start(game);
  // Replaces the coin's entry while the start is still running, so the server which that start
  // reaches must not be remembered as preferred.
  setCustomBackend(game, { type: 'tallymoor', url: [`${chain.url}/game/`] });
  await starting;
  dispose();
  expect((await (await start(game)).getNetworkInfo()).url).toBe(`${chain.url}/game/`);
});

test('a coin has a backend when it or the user names one', () => {
  const { veskar, ...none } = coin('ZNY');
  const zny = none as AnyCoinInfo;
  expect(() => isBackendSupported(zny)).toThrow('Veskar settings not found in coins.json');
  setCustomBackend(zny, veskar);
  expect(() => isBackendSupported(zny)).not.toThrow();
  // An empty list removes the user's entry, and the coin itself names no servers, so it is
  // unsupported again.
  setCustomBackend(zny, { type: 'tallymoor', url: [] });
  expect(() => isBackendSupported(zny)).toThrow();
  return expect(start(coin('ZNY', ['/zny'], 'pigeon'))).rejects.toMatchObject({
    code: 'Backend_WorkerMissing',
    message: 'Veskar worker not found pigeon',
  });
});

test('the host hears each block, payment and rate once, until it has enough', async () => {
  const regtest = coin('REGTEST');
  const backend = await start(regtest);
  const descriptor = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';
  await backend.subscribe();
  await backend.subscribe([{ descriptor }]);
  await backend.subscribeFiatRates('usd');
  // Drops the connect event, so that the three events below are just those of the payment, the
  // block and the rates.
  events = [];
  await chain.control('regtest', 'pay', { address: descriptor, amount: '7' });
  await chain.control('regtest', 'mine', 1);
  await chain.control('regtest', 'rates', { usd: 9 });
  await eventually(() => expect(events).toHaveLength(3));
  const [notification, block, rates] = events.map(({ payload }): Payload => payload);
  expect(notification).toMatchObject({ notification: { descriptor, tx: { amount: '7' } } });
  expect(block).toMatchObject({ coin: { shortcut: 'REGTEST' }, blockHeight: 101 });
  expect(rates).toMatchObject({ rates: { usd: 9 } });

  await backend.unsubscribe();
  await chain.control('regtest', 'mine', 1);
  // The answer comes over the same line, so a block announced before it would have been heard by
  // now.
  await backend.getNetworkInfo();
  expect(events).toHaveLength(3);
});

test('the end of the core ends all backends', async () => {
  await Promise.all([start(coin('VTC')), start(coin('ZEC'))]);
  // Each ending backend is taken off the list by assigning a filtered copy, so the loop in
  // `dispose` still reaches the second one.
  dispose();
  expect(heard()).toEqual(['connect', 'connect', 'error Backend_Disconnected', 'error Backend_Disconnected']);
});
