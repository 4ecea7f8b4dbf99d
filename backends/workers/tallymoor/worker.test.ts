/*
 * Drives the whole worker from the page's side: Veskar sends the requests, the worker talks to a
 * simulated chain or a hand-made WebSocket server, and heard collects the events in order. One
 * chain serves all the tests, so payments, blocks and rates made by one test are still there for
 * the next test of the same coin. Faults are set through chain.control just before the request
 * that they should hit. Events arrive on their own time, which is why many checks wait with
 * eventually.
 */
import { type StartedChain, startChain, useWebWorkers } from '@orvel/simulator';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type WebSocket, WebSocketServer } from 'ws';
import { TallymoorWorker } from '../../factories.ts';
import type { LinkSettings } from '../../messages.ts';
import { Veskar } from '../../Veskar.ts';
import { eventually, impatient, openLink } from '../testLink.ts';

/**
 * Must be the descriptor's unused address at index 3, since the account test subscribes that one
 * on its own and then pays this one. A payment to it on regtest before that test would make it a
 * used address.
 */
const address = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';
const descriptor =
  'vpub5ZMGqWnzwfRVXPJbzdseh3GeZZxxp9apgA2iRcgWb3uiFk2knV9unkD8uZgX95e3vdLLjZP86BUxY6p8svtcCGndq8aPwM6AccgQfk1KZb3';

let chain: StartedChain;
beforeAll(async () => {
  useWebWorkers();
  chain = await startChain();
});
afterAll(() => chain.stop());

/**
 * The coin's name is also the path of its server on the chain. Settings come last, so a test can
 * replace the servers or the worker.
 */
const connect = (settings: Partial<LinkSettings> = {}, coin = 'regtest') =>
  openLink({ name: coin, worker: TallymoorWorker, server: [`${chain.url}/${coin}`], ...settings });

test('five calls at once open one connection', async () => {
  const { veskar, heard } = connect();
  const infos = await Promise.all(Array.from({ length: 5 }, () => veskar.getInfo()));
  expect(infos[4]).toMatchObject({ url: `${chain.url}/regtest`, shortcut: 'REGTEST', decimals: 8 });
  // A second connection would have added another 'connected'.
  expect(heard).toEqual([['connected']]);
});

test('an account is watched, with what it gets and what is mined', async () => {
  const { veskar, heard } = connect();
  const { addresses } = await veskar.getAccountInfo({ descriptor, details: 'tokens' });
  expect(addresses?.unused).toHaveLength(20);
  const accounts = [{ descriptor, addresses }];
  await expect(veskar.subscribe({ type: 'accounts', accounts })).resolves.toEqual({ subscribed: true });
  // This address is now watched twice, through the account and by itself, yet a payment to it must
  // be told once.
  await veskar.subscribe({ type: 'addresses', addresses: [addresses!.unused[3]!.address] });
  await veskar.subscribe({ type: 'block' });
  // The second block subscription is answered by the worker alone, the second one for rates goes
  // to the server and replaces the first. Neither may double the events below.
  await veskar.subscribe({ type: 'block' });
  await veskar.subscribe({ type: 'fiatRates', currency: 'usd' });
  await veskar.subscribe({ type: 'fiatRates', currency: 'usd' });

  const first = await chain.control('regtest', 'pay', { address, amount: '1234' });
  const { height, hash } = await chain.control('regtest', 'mine', 1);
  await chain.control('regtest', 'rates', { usd: 5, eur: 4 });
  // One event each for the connection, the payment, the block and the rates; a doubled
  // subscription would bring more than 4.
  await eventually(() => expect(heard).toHaveLength(4));
  expect(heard).toEqual([
    ['connected'],
    [
      'notification',
      { descriptor, tx: expect.objectContaining({ type: 'recv', amount: '1234', txid: first.pending[0] }) },
    ],
    ['block', { blockHeight: height, blockHash: hash }],
    ['fiatRates', { rates: { usd: 5 } }],
  ]);

  // The address was subscribed on its own as well.
  await expect(veskar.unsubscribe({ type: 'accounts', accounts })).resolves.toEqual({ subscribed: true });
  await veskar.unsubscribe({ type: 'block' });
  // The mark went with the first call, so this one is answered without the server.
  await expect(veskar.unsubscribe({ type: 'block' })).resolves.toEqual({ subscribed: false });
  await chain.control('regtest', 'pay', { address, amount: '5' });
  await chain.control('regtest', 'mine', 1);
  await eventually(() => expect(heard).toHaveLength(5));
  // With the account gone, the payment is told under the address instead of the descriptor.
  expect(heard[4]).toMatchObject(['notification', { descriptor: address, tx: { amount: '5' } }]);
  // Without a list everything watched is given up, so nothing is left to be subscribed.
  await expect(veskar.unsubscribe({ type: 'addresses' })).resolves.toEqual({ subscribed: false });
});

test('what is wrong with a request is said, and the connection stays', async () => {
  const { veskar, heard } = connect();
  await expect(veskar.subscribe({ type: 'weather' } as never)).rejects.toMatchObject({
    code: 'veskar/invalid_param',
    message: 'Invalid parameter: type',
  });
  await expect(veskar.subscribe({ type: 'accounts' } as never)).rejects.toThrow(
    'Invalid parameter: accounts',
  );
  // sendMessage takes any type, so this one gets as far as the lookup in serveRequests, which
  // knows no handler for it.
  await expect(veskar.sendMessage({ type: 'm_fly' })).rejects.toMatchObject({
    code: 'veskar/worker_unknown_request',
    message: 'Unknown message type: m_fly',
  });
  await expect(veskar.getTransaction('f00d')).rejects.toMatchObject({
    code: 'veskar/websocket_error_message',
    message: 'Transaction f00d not found.',
  });
  // A request that still works, with no second 'connected', shows that none of the errors cost the
  // connection.
  await veskar.getInfo();
  expect(heard).toEqual([['connected']]);
});

test('each question gets the record that it is for', async () => {
  const { veskar } = connect({}, 'test');
  const own = 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx';
  const { pending } = await chain.control('test', 'pay', { address: own, amount: '700' });
  const txid = pending[0]!;
  const transaction = await veskar.getTransaction(txid);
  expect(transaction).toMatchObject({ type: 'tallymoor', tx: { txid } });
  // The payment is already waiting on the chain, so sending its bytes again gives the same id.
  await expect(veskar.pushTransaction((transaction.tx as { hex: string }).hex)).resolves.toBe(txid);
  const { height, hash } = await chain.control('test', 'mine', 1);
  await expect(veskar.getBlockHash(height)).resolves.toBe(hash);
  // The payment stands in the newest block, which counts as its first confirmation.
  const utxo = { txid, amount: '700', blockHeight: height, address: own, confirmations: 1 };
  await expect(veskar.getAccountUtxo(own)).resolves.toMatchObject([utxo]);
  await expect(veskar.getAccountBalanceHistory({ descriptor: own })).resolves.toMatchObject([
    { received: '700', sent: '0' },
  ]);
  const estimates = [{ feePerUnit: '20000' }, { feePerUnit: '15000' }];
  await expect(veskar.estimateFee({ blocks: [1, 2] })).resolves.toEqual(estimates);

  await chain.control('test', 'rates', { usd: 5, eur: 4 });
  const rates = { usd: 5 };
  await expect(veskar.getCurrentFiatRates({ currencies: ['usd'] })).resolves.toMatchObject({ rates });
  // Time 1 lies before the rates that were just set and 9,999,999,999 far after them, so only the
  // second ticker is expected to show them. No currency is named, hence both usd and eur.
  const { tickers } = await veskar.getFiatRatesForTimestamps({ timestamps: [1, 9_999_999_999] });
  expect(tickers).toMatchObject([{ ts: 1 }, { rates: { usd: 5, eur: 4 } }]);
  await expect(veskar.getFiatRatesTickersList({})).resolves.toEqual({
    ts: expect.any(Number),
    availableCurrencies: ['usd', 'eur'],
  });
});

test("an address that the server refuses doesn't spoil later subscriptions", async () => {
  const { veskar, heard } = connect();
  const accounts = [{ descriptor: 'nobody' }];
  // The refusal must also undo the registration. Otherwise 'nobody' would still be in the complete
  // list sent for the good address below, and that request would be refused too.
  await expect(veskar.subscribe({ type: 'accounts', accounts })).rejects.toThrow('nobody is no address');
  await expect(veskar.subscribe({ type: 'addresses', addresses: ['nobody'] })).rejects.toThrow();
  await veskar.subscribe({ type: 'addresses', addresses: [address] });
  await chain.control('regtest', 'pay', { address, amount: '6' });
  // The connection and the payment.
  await eventually(() => expect(heard).toHaveLength(2));
});

test('a reply to nobody is ignored, and a line that only closes is given up at once', async () => {
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  server.on('connection', (socket: WebSocket & { _socket?: NodeJS.WritableStream }) => {
    socket.on('message', (data) => {
      const { id, params } = JSON.parse(String(data));
      // Nobody waits for id null, so this hash must not end up as the answer to the request that
      // is waiting.
      socket.send(JSON.stringify({ id: null, data: { hash: 'ofNobody' } }));
      socket.send(JSON.stringify({ id, data: { hash: `of${params.height}` } }));
      if (params.height !== 2) return;
      // Says goodbye, but never hangs up.
      socket.pause();
      // 0x88 0x00 is a WebSocket close frame without content. It is written past the library,
      // which would otherwise carry on with the closing handshake, and the paused socket doesn't
      // read the client's reply.
      socket._socket!.write(Buffer.from([0x88, 0x00]));
    });
  });
  try {
    await eventually(() => expect(server.address()).not.toBeNull());
    const { port } = server.address() as { port: number };
    const { veskar, heard } = connect({ server: [`http://127.0.0.1:${port}`] });
    await expect(veskar.getBlockHash(1)).resolves.toBe('of1');
    await expect(veskar.getBlockHash(2)).resolves.toBe('of2');
    // Gives the close frame time to arrive, so that request 3 meets a line that is already
    // closing.
    await new Promise((resolve) => setTimeout(resolve, 100));
    await expect(veskar.getBlockHash(3)).rejects.toThrow(/was lost/);
    // The next request opens a new connection, which is the second 'connected' below.
    await expect(veskar.getBlockHash(4)).resolves.toBe('of4');
    expect(heard).toEqual([['connected'], ['disconnected', true], ['connected']]);
  } finally {
    // Cut off directly, as the paused socket would take no part in a closing handshake.
    for (const socket of server.clients) socket.terminate();
    server.close();
  }
});

test('a notice may overtake the answer to its subscription, and no addresses are no subscription', async () => {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  server.on('connection', (socket) =>
    socket.on('message', (text) => {
      const { id, method, params } = JSON.parse(String(text));
      const send = (data: object) => socket.send(JSON.stringify({ id, data }));
      // Sent under the subscription's id and ahead of its answer, so onFrame must not take it for
      // the answer.
      if (method === 'subscribeNewBlock') send({ height: 7, hash: 'early' });
      // One reply fits all requests, getInfo at connecting included. Without addresses the length
      // is undefined, which differs from 0 and gives true; only an empty list gives false.
      send({ shortcut: 'REGTEST', subscribed: params.addresses?.length !== 0 });
    }),
  );
  try {
    await eventually(() => expect(server.address()).not.toBeNull());
    const { port } = server.address() as { port: number };
    const { veskar, heard } = connect({ server: [`http://127.0.0.1:${port}`] });
    await expect(veskar.subscribe({ type: 'block' })).resolves.toEqual({ subscribed: true });
    // Checked without waiting: the early block must have been passed on by the time that subscribe
    // resolves.
    expect(heard).toEqual([['connected'], ['block', { blockHeight: 7, blockHash: 'early' }]]);
    const none = veskar.subscribe({ type: 'accounts', accounts: [] });
    await expect(none).resolves.toEqual({ subscribed: false });
  } finally {
    for (const socket of server.clients) socket.terminate();
    server.close();
  }
});

test('a subscription that the server refused is asked for again', async () => {
  const { veskar, heard } = connect({}, 'ltc');
  await chain.control('ltc', 'fault', { fault: 'error', method: 'subscribeNewBlock' });
  await expect(veskar.subscribe({ type: 'block' })).rejects.toThrow();
  // The refused call left no mark for 'block', so this one really goes to the server. An answer
  // from the worker alone would bring no block event after the mining.
  await expect(veskar.subscribe({ type: 'block' })).resolves.toEqual({ subscribed: true });
  await chain.control('ltc', 'mine', 1);
  await eventually(() => expect(heard.at(-1)).toMatchObject(['block', {}]));
});

test('a cut line fails all that waits, and the server to avoid is tried last', async () => {
  // Both lead to the same socket address, /doge/websocket, but as strings they count as two
  // servers.
  const server = [`${chain.url}/doge`, `${chain.url}/doge/`];
  const { veskar, heard } = connect({ server, avoid: server[0] }, 'doge');
  expect((await veskar.getInfo()).url).toBe(server[1]);
  // Two unanswered requests are still waiting when the third one resets the line, so the loss has
  // to fail all of them and not just its cause.
  await chain.control('doge', 'fault', { fault: 'silence', method: 'getBlockHash', times: 2 });
  await chain.control('doge', 'fault', { fault: 'reset', method: 'estimateFee' });
  const calls = [veskar.getBlockHash(1), veskar.getBlockHash(2), veskar.estimateFee({ blocks: [1] })];
  for (const result of await Promise.allSettled<unknown>(calls)) {
    expect(result).toMatchObject({
      status: 'rejected',
      reason: { code: 'veskar/websocket_runtime_error', message: expect.stringMatching(/lost/) },
    });
  }
  // The refusal hits server[1], which is tried first, and the connection then comes about with
  // server[0]. The failed attempt leaves no event.
  await chain.control('doge', 'fault', { fault: 'refuse' });
  expect((await veskar.getInfo()).url).toBe(server[0]);
  expect(heard).toEqual([['connected'], ['disconnected', true], ['connected']]);
});

test('servers that refuse are passed over, until none is left', async () => {
  // The first address is expected to have no listener, so it fails without a fault being set.
  const { veskar } = connect(
    { server: ['http://127.0.0.1:1', `${chain.url}/dash`, `${chain.url}/dash/`] },
    'dash',
  );
  await chain.control('dash', 'fault', { fault: 'refuse' });
  await expect(veskar.connect()).resolves.toBe(true);
  // Closes the line so that the next request has to go through the servers again.
  await veskar.disconnect();
  // Two refusals use up both addresses of the chain within one round. They are spent after that,
  // so the next request finds a server again.
  await chain.control('dash', 'fault', { fault: 'refuse', times: 2 });
  await expect(veskar.getInfo()).rejects.toMatchObject({
    code: 'veskar/connect',
    message: 'All backends are down',
  });
  await expect(veskar.getInfo()).resolves.toMatchObject({ shortcut: 'DASH' });
  await expect(connect({ server: [] }).veskar.connect()).rejects.toThrow('Endpoint not set');
});

test('silence ends an idle connection and tests a wanted one', async () => {
  const idle = connect({ pingTimeout: 100 }, 'zec');
  const wanted = connect({ pingTimeout: 100, worker: impatient(TallymoorWorker) }, 'zec');
  await idle.veskar.connect();
  // The subscription is all that sets this connection apart from the idle one: isSubscribed turns
  // true, and silence leads to a ping instead of the end.
  await wanted.veskar.subscribe({ type: 'block' });
  await eventually(() => expect(idle.heard).toEqual([['connected'], ['disconnected', false]]));
  // Three times the ping timeout, so the connection must have outlived several silences.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(wanted.heard).toEqual([['connected']]);
  // The ping asks for a block hash. With 100 silent answers no ping can succeed before the
  // connection is given up.
  await chain.control('zec', 'fault', { fault: 'silence', method: 'getBlockHash', times: 100 });
  await eventually(() => expect(wanted.heard.at(-1)).toEqual(['disconnected', true]));
});

type Ask = (veskar: Veskar, address: string, tx: { txid: string; hex: string }) => Promise<unknown>;

/**
 * Each entry pairs the method's name on the wire, by which the fault finds it, with the call that
 * causes it; pushTransaction, for one, goes out as sendTransaction. The order counts: an
 * unsubscribe without its subscription before it would be answered by the worker alone, and its
 * fault would wait for a later request.
 */
const requests: [method: string, ask: Ask][] = [
  ['getInfo', (veskar) => veskar.getInfo()],
  ['getBlockHash', (veskar) => veskar.getBlockHash(1)],
  ['getAccountInfo', (veskar, own) => veskar.getAccountInfo({ descriptor: own, details: 'txs' })],
  ['getAccountUtxo', (veskar, own) => veskar.getAccountUtxo(own)],
  ['getTransaction', (veskar, _, { txid }) => veskar.getTransaction(txid)],
  ['sendTransaction', (veskar, _, { hex }) => veskar.pushTransaction(hex)],
  ['getBalanceHistory', (veskar, own) => veskar.getAccountBalanceHistory({ descriptor: own })],
  ['getCurrentFiatRates', (veskar) => veskar.getCurrentFiatRates({})],
  ['getFiatRatesForTimestamps', (veskar) => veskar.getFiatRatesForTimestamps({ timestamps: [1] })],
  ['getFiatRatesTickersList', (veskar) => veskar.getFiatRatesTickersList({})],
  ['estimateFee', (veskar) => veskar.estimateFee({ blocks: [1] })],
  ['subscribeNewBlock', (veskar) => veskar.subscribe({ type: 'block' })],
  ['unsubscribeNewBlock', (veskar) => veskar.unsubscribe({ type: 'block' })],
  ['subscribeFiatRates', (veskar) => veskar.subscribe({ type: 'fiatRates' })],
  ['unsubscribeFiatRates', (veskar) => veskar.unsubscribe({ type: 'fiatRates' })],
  ['subscribeAddresses', (veskar, own) => veskar.subscribe({ type: 'addresses', addresses: [own] })],
  ['unsubscribeAddresses', (veskar) => veskar.unsubscribe({ type: 'addresses' })],
];

// The rows run at the same time, so each has a coin of its own; with a shared coin one row could
// run into the other's fault.
test.concurrent.each([
  ['silence', 'btc', '1111111111111111111114oLvT2'],
  ['junk', 'bch', '1111111111111111111114oLvT2'],
  ['error', 'test', 'mfWxJ45yp2SFn7UciZyNpvDKrzbhyfKrY8'],
  ['reset', 'regtest', 'mfWxJ45yp2SFn7UciZyNpvDKrzbhyfKrY8'],
  ['close', 'tppc', 'mfWxJ45yp2SFn7UciZyNpvDKrzbhyfKrY8'],
  // An answer without data.
  ['alter', 'doge', 'D596YFweJQuHY1BbjazZYmAbt8jJPbKehC'],
])('after %s in the middle of any request there is an error, then all is well', async (fault, coin, own) => {
  const server = [`${chain.url}/${coin}`];
  const veskar = new Veskar({ name: coin, worker: impatient(TallymoorWorker), server });
  try {
    const { pending } = await chain.control(coin, 'pay', { address: own, amount: '1000' });
    // The last of the waiting payments is the new one, as earlier tests may have left some on the
    // same coin.
    const tx = (await veskar.getTransaction(pending.at(-1)!)).tx as { txid: string; hex: string };
    for (const [method, ask] of requests) {
      await chain.control(coin, 'fault', { fault, method, field: 'data' });
      // The dot in the pattern stands for the slash in the code. The method's name is given to
      // expect so that a failure tells which request it was.
      await expect(ask(veskar, own, tx), method).rejects.toMatchObject({
        code: expect.stringMatching(/^veskar.(websocket_|transaction_unconfirmed)/),
      });
      // The fault is spent after one use, so the same request must now succeed, on a new
      // connection if the old one was lost.
      await expect(ask(veskar, own, tx), method).resolves.toBeDefined();
    }
  } finally {
    veskar.dispose();
  }
});
