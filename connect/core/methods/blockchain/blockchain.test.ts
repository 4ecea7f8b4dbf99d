/*
 * Runs the backend calls through a client in this process against simulated chains, with no
 * device. The setup gives five coins their simulated servers, and the tests then share those
 * connections and one list of events. Their order matters: some expect that nothing has connected
 * yet, others that an earlier test has left a connection open.
 */
import { type StartedChain, startChain, useWebWorkers } from '@orvel/simulator';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createClient, type MethodCall } from '../../../client/createClient.ts';
import { openHere } from '../../../client/openHere.ts';
import type { MethodName, Payload } from '../../../message/index.ts';

/**
 * Without transports no device can ever be found, so these calls show that they need none.
 */
const connect = createClient(openHere({ createTransports: () => [] }));
const heard: Payload[] = [];
let chain: StartedChain;
/**
 * A function, because the chain's address is known only after the setup has started it.
 */
const veskar = (coin: string) => ({
  type: coin.endsWith('xrp') ? 'ripple' : 'tallymoor',
  url: [`${chain.url}/${coin}`],
});
const regtestAddress = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';

/** The result of a call that has to succeed. */
const ask = async (method: MethodName, params: object): Promise<Payload> => {
  const response = await (connect[method] as MethodCall)(params);
  expect(response).toMatchObject({ success: true });
  return response.payload;
};

beforeAll(async () => {
  useWebWorkers();
  chain = await startChain();
  // Listens before init and the first call, so that no event is lost.
  connect.on('BLOCKCHAIN_EVENT', (event) => heard.push(event));
  await connect.init({
    manifest: { email: 'tests@orvel.example', appUrl: 'tests' },
    popup: false,
    webusb: false,
    transportReconnect: true,
  });
  // No backend exists for these coins yet, so setting their servers connects to none of them; the
  // empty list below proves it.
  for (const coin of ['regtest', 'btc', 'eth', 'xrp', 'doge']) {
    expect(await ask('blockchainSetCustomBackend', { coin, veskar: veskar(coin) })).toBe(true);
  }
  expect(heard).toEqual([]);
});
afterAll(async () => {
  connect.dispose();
  await chain.stop();
});

// Rows give the method, its parameters, and the code and text of the error. The last asks for
// usual fees, which need no server, and still fails: the coin must have a backend before run
// begins.
test.each<[MethodName, object, string, string]>([
  [
    'pushTransaction',
    { tx: 'beex', coin: 'btc' },
    'Method_InvalidParameter',
    'Transaction must be hexadecimal',
  ],
  ['pushTransaction', { coin: 'btc' }, 'Method_InvalidParameter', 'Parameter "tx" is missing.'],
  [
    'blockchainSubscribe',
    { coin: 'btc', accounts: [{}] },
    'Method_InvalidParameter',
    'Parameter "descriptor" is missing.',
  ],
  [
    'blockchainGetCurrentFiatRates',
    { coin: 'btc', currencies: [] },
    'Method_InvalidParameter',
    'Parameter "currencies" is empty.',
  ],
  [
    'blockchainEstimateFee',
    { coin: 'btc', request: { blocks: [] } },
    'Method_InvalidParameter',
    'Parameter "blocks" is empty.',
  ],
  ['blockchainGetTransactions', { coin: 'noncoin', txs: ['a'] }, 'Method_UnknownCoin', 'Coin not found'],
  [
    'blockchainEstimateFee',
    { coin: 'bnb', request: { feeLevels: 'preloaded' } },
    'Backend_NotSupported',
    'Veskar settings not found in coins.json',
  ],
])('%s of %j fails', async (method, params, code, error) => {
  expect(await (connect[method] as MethodCall)(params)).toMatchObject({
    success: false,
    payload: { code, error },
  });
});

test('usual fees need no server', async () => {
  const preloaded = { coin: 'btc', request: { feeLevels: 'preloaded' } };
  const levels = [
    ['high', '200', 1],
    ['normal', '140', 6],
    ['economy', '70', 36],
    ['low', '10', 144],
  ].map(([label, feePerUnit, blocks]) => ({ label, feePerUnit, blocks }));
  expect(await ask('blockchainEstimateFee', preloaded)).toEqual({
    blockTime: 10,
    minFee: 1,
    maxFee: 2000,
    dustLimit: 546,
    levels,
  });
  // For this coin even "smart" gives the usual fees, so the list of events has to stay empty.
  await ask('blockchainEstimateFee', { coin: 'doge', request: { feeLevels: 'smart' } });
  expect(heard).toEqual([]);
});

test('fees come from the server that was set', async () => {
  // The server tells fees per 1000 bytes, the result is per byte: 33000 / 1000 = 33.
  await chain.control('btc', 'fee', '33000');
  const smart = await ask('blockchainEstimateFee', { coin: 'btc', request: { feeLevels: 'smart' } });
  expect(smart.levels).toContainEqual({ label: 'high', feePerUnit: '33', blocks: 1 });
  // This is the first connection of the whole run, made when the estimate was asked for.
  expect(heard).toMatchObject([{ type: 'blockchain-connect', payload: { url: `${chain.url}/btc` } }]);

  for (const coin of ['btc', 'xrp']) {
    // The two kinds of server know the request for fees by different names.
    const method = coin === 'xrp' ? 'fee' : 'estimateFee';
    // The fault hits one request. The first call thus falls back to usual fees, and the second,
    // with the server well again, must not carry the flag.
    await chain.control(coin, 'fault', { fault: 'error', method });
    const refused = await ask('blockchainEstimateFee', { coin, request: { feeLevels: 'smart' } });
    expect(refused).toMatchObject({ isFallback: true });
    const estimated = await ask('blockchainEstimateFee', { coin, request: { feeLevels: 'smart' } });
    expect(estimated).not.toHaveProperty('isFallback');
  }

  // One zero byte of data costs 4 gas on top of the 21000 of a plain transfer, hence the limit of
  // 21004.
  const specific = { from: '0x0', to: '0x0', data: '0x00', value: '0x0' };
  const ether = await ask('blockchainEstimateFee', { coin: 'eth', request: { blocks: [2], specific } });
  expect(ether).toMatchObject({ minFee: 1, levels: [{ feePerUnit: '20000000000', feeLimit: '21004' }] });
  // Only coins of the bitcoin type have this field.
  expect(ether).not.toHaveProperty('dustLimit');
  // One level for each number of blocks asked for.
  expect(
    (await ask('blockchainEstimateFee', { coin: 'xrp', request: { blocks: [1, 2] } })).levels,
  ).toHaveLength(2);
});

test('a payment is heard of, found, and counted in the history', async () => {
  const coin = 'regtest';
  const accounts = [{ descriptor: regtestAddress }];
  expect(await ask('blockchainSubscribe', { coin, accounts })).toEqual({ subscribed: true });
  // The ids of the payment, which are used to fetch it once it is mined.
  const { pending } = await chain.control(coin, 'pay', { address: regtestAddress, amount: '5000' });
  await chain.control(coin, 'mine', 1);
  const [{ type, tx }] = await ask('blockchainGetTransactions', { coin, txs: pending });
  expect([type, tx.txid]).toEqual(['tallymoor', pending[0]]);
  // Groups by day, 86400 seconds, so the single payment gives a single entry.
  const history = { coin, descriptor: regtestAddress, groupBy: 86_400 };
  expect(await ask('blockchainGetAccountBalanceHistory', history)).toMatchObject([
    { received: '5000', sent: '0' },
  ]);
  expect(heard.map((event) => event.type)).toContain('blockchain-notification');
  // The same transaction can't be sent twice: its inputs are spent by now, and the server's own
  // words come back as the error.
  expect(await connect.pushTransaction({ coin, tx: tx.hex })).toMatchObject({
    success: false,
    payload: { code: 'veskar/websocket_error_message', error: expect.stringMatching(/Missing input/) },
  });

  // Sets a known rate first, so that the current rates can be compared with a fixed number.
  await chain.control(coin, 'rates', { usd: 3 });
  expect(await ask('blockchainGetCurrentFiatRates', { coin })).toMatchObject({ rates: { usd: 3 } });
  const { tickers } = await ask('blockchainGetFiatRatesForTimestamps', { coin, timestamps: [1, 2] });
  expect(tickers).toMatchObject([{ ts: 1, rates: { usd: expect.any(Number) } }, { ts: 2 }]);
  expect(await ask('blockchainSubscribeFiatRates', { coin, currency: 'usd' })).toEqual({ subscribed: true });
  expect(await ask('blockchainUnsubscribeFiatRates', { coin })).toEqual({ subscribed: false });
  expect(await ask('blockchainUnsubscribe', { coin, accounts })).toEqual({ subscribed: false });
});

test('other servers take over at once, and a coin without any goes quiet', async () => {
  const coin = 'regtest';
  // Empties the list in place, since the listener keeps pushing to this same array.
  heard.length = 0;
  // The slash at the end makes the address differ from the one in use, so the events can tell them
  // apart.
  const other = { type: 'tallymoor', url: [`${chain.url}/regtest/`] };
  // The coin is still connected from the test before. This call drops that connection and opens
  // the new one; the next drops it again and opens none, since the coin has no servers of its own.
  await ask('blockchainSetCustomBackend', { coin, veskar: other });
  await ask('blockchainSetCustomBackend', { coin });
  // Shows an error by its code, a connection by its address, and anything else by its type.
  expect(heard.map(({ type, payload }) => payload.code ?? payload.url ?? type)).toEqual([
    'Backend_Disconnected',
    other.url[0],
    'Backend_Disconnected',
  ]);
  // This connection dates from the test of the fees. Closing it adds one event to the three above;
  // the second call finds nothing to close, so the count stays at 4.
  expect(await ask('blockchainDisconnect', { coin: 'btc' })).toEqual({ disconnected: true });
  expect(await ask('blockchainDisconnect', { coin: 'btc' })).toEqual({ disconnected: true });
  expect(heard).toHaveLength(4);
});
