/*
 * Runs the worker as its users do, through a link, against a simulated chain that all tests share,
 * or against a small WebSocket server where the replies have to be exact. What the link reports is
 * collected in heard, whose first entry is the connection itself, so the expected lengths are one
 * more than the notifications. Faults are ordered from the chain by the name of the server's
 * command. Payments stay on the shared chain, so tests that count on balances depend on what ran
 * before them.
 */
import { type StartedChain, startChain, useWebWorkers } from '@orvel/simulator';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocketServer } from 'ws';
import { RippleWorker } from '../../factories.ts';
import type { LinkSettings } from '../../messages.ts';
import type { Veskar } from '../../Veskar.ts';
import { eventually, impatient, openLink } from '../testLink.ts';

// Published addresses of the ledger that swallow what they get.
const [first, second] = ['rrrrrrrrrrrrrrrrrrrrrhoLvTp', 'rrrrrrrrrrrrrrrrrrrrBZbvji'] as const;

let chain: StartedChain;
beforeAll(async () => {
  useWebWorkers();
  chain = await startChain();
});
afterAll(() => chain.stop());

/**
 * The settings come last, so a test can put its own server or worker in place of these. Replacing
 * http also turns https into wss.
 */
const connect = (settings: Partial<LinkSettings> = {}, coin = 'xrp') =>
  openLink({
    name: coin,
    worker: RippleWorker,
    server: [`${chain.url.replace('http', 'ws')}/${coin}`],
    ...settings,
  });

// Needs an address that has received nothing on this coin, so it has to run before the other test
// that pays to it there.
test('an account is opened, watched and read page by page', async () => {
  const { veskar, heard } = connect();
  await expect(veskar.getAccountInfo({ descriptor: first })).resolves.toEqual({
    descriptor: first,
    balance: '0',
    availableBalance: '0',
    empty: true,
    history: { total: -1, unconfirmed: 0 },
    misc: { sequence: 0, reserve: '10000000' },
  });
  await veskar.subscribe({ type: 'accounts', accounts: [{ descriptor: first }] });
  await veskar.subscribe({ type: 'block' });
  await chain.control('xrp', 'pay', { address: first, amount: '25500000' });
  await chain.control('xrp', 'pay', { address: first, amount: '1' });
  const { height, hash } = await chain.control('xrp', 'mine', 1);
  // The connection, two payments as they are sent, the same two once they are in a ledger, and the
  // block: 1 + 2 + 2 + 1.
  await eventually(() => expect(heard).toHaveLength(6));
  expect(heard[1]).toMatchObject([
    'notification',
    { descriptor: first, tx: { type: 'recv', amount: '25500000' } },
  ]);
  expect(heard[3]).toMatchObject(['notification', { tx: { blockHeight: height } }]);
  expect(heard[5]).toEqual(['block', { blockHeight: height, blockHash: hash }]);

  const page = await veskar.getAccountInfo({ descriptor: first, details: 'txs', pageSize: 1 });
  // The account owns no objects, so only the base reserve of 10000000 is held back from 25500001.
  expect(page).toMatchObject({ balance: '25500001', availableBalance: '15500001', empty: false });
  expect(page.history.transactions).toMatchObject([{ amount: '1' }]);
  const { marker } = page;
  // The newest payment came first; the marker leads on to the older one, after which the list
  // ends.
  const next = await veskar.getAccountInfo({ descriptor: first, details: 'txs', pageSize: 1, marker });
  expect(next.history.transactions).toMatchObject([{ amount: '25500000' }]);
  expect(next).not.toHaveProperty('marker');
});

test('an account goes, the address that was asked for on its own stays', async () => {
  const { veskar, heard } = connect({}, 'txrp');
  await veskar.subscribe({ type: 'accounts', accounts: [{ descriptor: first }] });
  await veskar.subscribe({ type: 'addresses', addresses: [second] });
  // Still true, because the second address was asked for on its own and outlives the accounts.
  await expect(veskar.unsubscribe({ type: 'accounts' })).resolves.toEqual({ subscribed: true });
  await chain.control('txrp', 'pay', { address: first, amount: '10000000' });
  await chain.control('txrp', 'pay', { address: second, amount: '20000000' });
  // The payment to the first address was made earlier. Were it still watched, its notification
  // would stand where that of the second is expected.
  await eventually(() => expect(heard).toHaveLength(2));
  expect(heard[1]).toMatchObject(['notification', { descriptor: second }]);
  await expect(veskar.unsubscribe({ type: 'addresses' })).resolves.toEqual({ subscribed: false });
  // There is nothing left: the server would refuse an empty list.
  await expect(veskar.unsubscribe({ type: 'addresses' })).resolves.toEqual({ subscribed: false });
});

// After the refusal the worker takes the account back before it passes the error on, so the next
// subscription asks for the valid address alone.
test("an address that the server refuses doesn't spoil later subscriptions", async () => {
  const { veskar } = connect();
  const accounts = [{ descriptor: 'nobody' }];
  await expect(veskar.subscribe({ type: 'accounts', accounts })).rejects.toThrow('Account malformed.');
  await veskar.subscribe({ type: 'accounts', accounts: [{ descriptor: first }] });
});

test('a connection is not idle while somebody waits for a reply', async () => {
  // The reply may take 700 ms, seven times the ping timeout. The request has to end by its own
  // timeout, not by a connection that was closed as idle meanwhile.
  const { veskar, heard } = connect({ pingTimeout: 100, worker: impatient(RippleWorker) });
  await chain.control('xrp', 'fault', { fault: 'silence', method: 'account_info' });
  await expect(veskar.getAccountInfo({ descriptor: first })).rejects.toThrow('Websocket timeout');
  // Nothing is subscribed, so once the request is over the idle connection may go.
  await eventually(() => expect(heard).toEqual([['connected'], ['disconnected', true]]));
});

test('a subscription that the server refused is asked for again', async () => {
  const { veskar, heard } = connect({}, 'txrp');
  const accounts = [{ descriptor: first }];
  await veskar.connect();
  // Set only after connect(), which sends a subscribe of its own for the ledger stream and would
  // run into the fault instead.
  await chain.control('txrp', 'fault', { fault: 'error', method: 'subscribe' });
  await expect(veskar.subscribe({ type: 'accounts', accounts })).rejects.toThrow();
  // If the worker had kept the address after the refusal, it would take it for watched and send
  // nothing, and the payment below would go unheard.
  await veskar.subscribe({ type: 'accounts', accounts });
  await chain.control('txrp', 'pay', { address: first, amount: '30000000' });
  await eventually(() => expect(heard).toHaveLength(2));
});

// The limit itself is still accepted; one drop more and the usual fee takes its place.
test.each([
  ['10', '10'],
  ['2000', '2000'],
  ['2001', '12'],
])('a server that asks for %s drops gets %s', async (fee, feePerUnit) => {
  const { veskar } = connect();
  await chain.control('xrp', 'fee', fee);
  await expect(veskar.estimateFee({ blocks: [1, 2] })).resolves.toEqual([{ feePerUnit }, { feePerUnit }]);
  await expect(veskar.estimateFee({})).resolves.toEqual([{ feePerUnit }]);
});

test('the errors of the server arrive with their texts', async () => {
  const { veskar } = connect();
  const code = 'veskar/websocket_error_message';
  await expect(veskar.getTransaction('F00D')).rejects.toMatchObject({
    code,
    message: 'Transaction not found.',
  });
  await expect(veskar.getAccountInfo({ descriptor: 'rMe' })).rejects.toMatchObject({ code });
  // The worker has no handler for this message, so the error comes from the worker and not from
  // the server.
  await expect(veskar.getBlockHash(1)).rejects.toThrow('Unknown message type: m_get_block_hash');
  await expect(veskar.subscribe({ type: 'fiatRates' })).rejects.toThrow('Invalid parameter: type');
  // Unlike subscribe, unsubscribe takes a type it doesn't know without an error, and just tells
  // whether addresses are watched.
  await expect(veskar.unsubscribe({ type: 'fiatRates' })).resolves.toEqual({ subscribed: false });
});

test('a line whose keep-alive fails is given up', async () => {
  const { veskar, heard } = connect({ pingTimeout: 100 });
  await veskar.subscribe({ type: 'addresses', addresses: [second] });
  // Long enough for two keep-alives of 100 ms. The subscription makes the worker ping instead of
  // letting the connection go, so nothing but the connection has been heard.
  await new Promise((resolve) => setTimeout(resolve, 250));
  expect(heard).toEqual([['connected']]);
  // The ping is a server_info request, so an error in its place ends the connection.
  await chain.control('xrp', 'fault', { fault: 'error', method: 'server_info' });
  await eventually(() => expect(heard).toEqual([['connected'], ['disconnected', true]]));
});

/** The server reads what it is sent, and refuses it. */
const send = (veskar: Veskar) =>
  veskar.pushTransaction('00').catch((error: Error) => {
    // Only the refusal that a working server gives counts as an answer. Other errors, such as
    // those of the connection, are passed on for the test to see.
    if (error.message !== 'The transaction is no valid blob.') throw error;
    return 'refused';
  });

/**
 * Pairs a server command with a call that makes the worker send it. The order matters at the end:
 * unsubscribe is sent only if an address is watched, and the entry before it sees to that.
 */
const requests: [command: string, ask: (veskar: Veskar, txid: string) => Promise<unknown>][] = [
  ['server_info', (veskar) => veskar.getInfo()],
  ['account_info', (veskar) => veskar.getAccountInfo({ descriptor: first })],
  ['account_tx', (veskar) => veskar.getAccountInfo({ descriptor: first, details: 'txs' })],
  ['tx', (veskar, txid) => veskar.getTransaction(txid)],
  ['fee', (veskar) => veskar.estimateFee({})],
  ['submit', send],
  ['subscribe', (veskar) => veskar.subscribe({ type: 'addresses', addresses: [first] })],
  ['unsubscribe', (veskar) => veskar.unsubscribe({ type: 'addresses' })],
];

test.each(['silence', 'junk', 'error', 'reset', 'close'])(
  'after %s in the middle of any request there is an error, then all is well',
  async (fault) => {
    // With the usual timeout, each silent reply would hold up the test for longer.
    const { veskar } = connect({ worker: impatient(RippleWorker) });
    await chain.control('xrp', 'pay', { address: first, amount: '10000000' });
    const { pending } = await chain.control('xrp', 'pay', { address: first, amount: '1' });
    await chain.control('xrp', 'mine', 1);
    // Connecting sends subscribe and server_info itself. It is done first, so that the fault hits
    // the request under test; getInfo, too, asks the server again only on an open connection.
    await veskar.connect();
    for (const [command, ask] of requests) {
      await chain.control('xrp', 'fault', { fault, method: command });
      await expect(ask(veskar, pending[0]!), command).rejects.toMatchObject({
        code: expect.stringMatching(/^veskar.websocket_/),
      });
      // The same request at once again: the worker has to recover by itself, with a new connection
      // where the old one is gone.
      await expect(ask(veskar, pending[0]!), command).resolves.toBeDefined();
    }
  },
);

/**
 * The reserves are in whole XRP here, as server_info gives them; the ledger message further down
 * has them in drops.
 */
const info = { validated_ledger: { seq: 8, hash: 'G', reserve_base_xrp: 10, reserve_inc_xrp: 2 } };

test('reserves follow the ledger, and owned objects raise them', async () => {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  const account_data = { Balance: '25500000', Sequence: 7, OwnerCount: 3 };
  server.on('connection', (socket) => {
    socket.on('message', (data) => {
      const { id, command, ledger_index } = JSON.parse(String(data));
      // One result serves all known commands. The account in the current ledger gets an error
      // instead, so the values of the validated ledger have to stand.
      const isKnown = ['subscribe', 'server_info'].includes(command) || ledger_index === 'validated';
      socket.send(
        JSON.stringify(
          isKnown
            ? { id, status: 'success', result: { account_data, info } }
            : { id, status: 'error', error: 'busy' },
        ),
      );
    });
  });
  try {
    await eventually(() => expect(server.address()).not.toBeNull());
    const { port } = server.address() as { port: number };
    const { veskar, heard } = connect({ server: [`ws://127.0.0.1:${port}`] });
    const ask = async () => {
      const { availableBalance, misc } = await veskar.getAccountInfo({ descriptor: first });
      return [availableBalance, misc?.reserve];
    };
    // 10000000 + 3 × 2000000 = 16000000 is held back from 25500000.
    expect(await ask()).toEqual(['9500000', '16000000']);
    // The reserves would change without it, but the block notification shows when the worker has
    // handled the ledger, and only then is it asked again.
    await veskar.subscribe({ type: 'block' });
    const ledger = {
      type: 'ledgerClosed',
      ledger_index: 9,
      ledger_hash: 'H',
      reserve_base: 1_000_000,
      reserve_inc: 200_000,
    };
    for (const socket of server.clients) socket.send(JSON.stringify(ledger));
    await eventually(() => expect(heard).toHaveLength(2));
    // Now 1000000 + 3 × 200000 = 1600000 is held back, and 23900000 is left.
    expect(await ask()).toEqual(['23900000', '1600000']);
  } finally {
    for (const socket of server.clients) socket.terminate();
    server.close();
  }
});

test('a payment that the server has queued is sent, a refused one is not, and one that it keeps may be', async () => {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  server.on('connection', (socket) => {
    socket.on('message', (data) => {
      const { id, tx_blob } = JSON.parse(String(data));
      // The test sends lower case; the comparison works because the worker turns the blob into
      // upper case.
      const engine_result = tx_blob === 'AB' ? 'terQUEUED' : 'terPRE_SEQ';
      // The same result answers what the worker asks while connecting, which is why it carries
      // info.
      const result = {
        info,
        engine_result,
        kept: tx_blob === 'EF',
        engine_result_message: 'Not now.',
        tx_json: { hash: 'F00D' },
      };
      socket.send(JSON.stringify({ id, status: 'success', result }));
    });
  });
  try {
    await eventually(() => expect(server.address()).not.toBeNull());
    const { veskar } = connect({ server: [`ws://127.0.0.1:${(server.address() as { port: number }).port}`] });
    await expect(veskar.pushTransaction('ab')).resolves.toBe('F00D');
    const refused = { message: 'Not now.' };
    // A plain refusal has no code of its own and arrives as unknown. The one below has the same
    // engine result and differs only by kept.
    await expect(veskar.pushTransaction('cd')).rejects.toMatchObject({ ...refused, code: 'veskar/unknown' });
    await expect(veskar.pushTransaction('ef')).rejects.toMatchObject({
      ...refused,
      code: 'veskar/transaction_kept',
    });
  } finally {
    server.close();
  }
});
