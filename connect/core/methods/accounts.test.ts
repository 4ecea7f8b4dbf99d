/*
 * Runs account, address, key and message calls against one simulated wallet that the tests share.
 * The setup funds the first regtest account, and later tests count on that balance and on the next
 * account being empty. Events pile up in one log, so a test notes the log's length before a call
 * and looks only at what came after it.
 */
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { WebSocketServer } from 'ws';
import { startWallet, succeed, type Wallet } from '../../test/startWallet.ts';

/**
 * Holds 50000 from the setup on; a test that pays into it or spends from it would break the
 * balances expected elsewhere.
 */
const FIRST = "m/84'/1'/0'";

let wallet: Wallet;
beforeAll(async () => {
  wallet = await startWallet({ coins: ['regtest', 'btc', 'ltc', 'eth'] });
  await wallet.fund(FIRST, ['50000']);
});
afterAll(() => wallet.stop());

/** The payloads of the events of one type since a moment. */
const heard = (type: string, from: number) =>
  wallet.events.slice(from).flatMap((event) => (event.type === type ? [event.payload] : []));

// The descriptor from the first call feeds the second, which must give the same balance without a
// single event in the log.
test('an account is read by its path on the device, then by its descriptor without it', async () => {
  const { connect, events } = wallet;
  const byPath = await succeed(connect.getAccountInfo({ coin: 'regtest', path: FIRST, details: 'txs' }));
  expect(byPath).toMatchObject({
    path: FIRST,
    descriptor: expect.stringMatching(/^vpub/),
    legacyXpub: expect.stringMatching(/^tpub/),
    balance: '50000',
    utxo: [{ amount: '50000', path: `${FIRST}/0/0` }],
  });

  const from = events.length;
  const { descriptor } = byPath;
  const basic = await succeed(connect.getAccountInfo({ coin: 'regtest', descriptor, details: 'basic' }));
  expect(basic).toMatchObject({ descriptor, balance: '50000' });
  // These come with the read by path and "txs", but not with "basic" details by descriptor.
  for (const field of ['path', 'legacyXpub', 'utxo']) expect(basic).not.toHaveProperty(field);
  expect(events.slice(from)).toEqual([]);
});

// The server holds back its first answer, so the cancel falls while the connection is still being
// made. Only then is the answer released, and the account request must not follow.
test('a call that is cancelled while the server connects sends it no key', async () => {
  const { connect } = wallet;
  // Port 0 lets the system pick a free one, which is read back below.
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 });
  onTestFinished(() => server.close());
  const asked: string[] = [];
  // Does nothing until the first "getInfo" arrives; then it becomes the answer that was held back.
  let connectLine = () => {};
  server.on('connection', (socket) =>
    socket.on('message', (text) => {
      const { id, method } = JSON.parse(String(text));
      asked.push(method);
      const answer = () => socket.send(JSON.stringify({ id, data: { shortcut: 'DOGE', hash: 'f00d' } }));
      // The method is pushed before this check, so a length of 1 means the very first request.
      // Later ones, a second "getInfo" included, are answered at once.
      if (method === 'getInfo' && asked.length === 1) connectLine = answer;
      else answer();
    }),
  );
  // The address is null until the server listens.
  await expect.poll(() => server.address()).not.toBeNull();
  const url = [`http://127.0.0.1:${(server.address() as { port: number }).port}`];
  await succeed(connect.blockchainSetCustomBackend({ coin: 'doge', veskar: { type: 'tallymoor', url } }));
  const call = connect.getAccountInfo({ coin: 'doge', path: "m/44'/3'/0'" });
  // Without this wait the cancel could come before the connection was begun, and the test would
  // prove nothing.
  await expect.poll(() => asked, { timeout: 10_000 }).toEqual(['getInfo']);
  connect.cancel();
  expect((await call).success).toBe(false);
  connectLine();
  // Two more calls for the same coin give a late account request time to reach the server before
  // its absence is checked.
  await connect.blockchainEstimateFee({ coin: 'doge', request: { blocks: [1] } });
  await connect.blockchainEstimateFee({ coin: 'doge', request: { blocks: [1] } });
  expect(asked).not.toContain('getAccountInfo');
});

test('a bundle goes on past an account that fails, and reports each', async () => {
  const { connect, chain, events } = wallet;
  // Makes the middle account of the bundle fail, so that there is one before and one after it to
  // succeed.
  await chain.control('btc', 'fault', { fault: 'error', method: 'getAccountInfo' });
  const from = events.length;
  const bundle = [
    { coin: 'regtest', path: FIRST, details: 'txs' },
    { coin: 'btc', path: "m/84'/0'/0'", details: 'txs' },
    { coin: 'eth', path: "m/44'/60'/0'/0/0", details: 'txs' },
  ];
  const accounts = await succeed(connect.getAccountInfo({ bundle }));
  expect(accounts).toMatchObject([{ path: FIRST }, null, { descriptor: expect.stringMatching(/^0x/) }]);
  // Ethereum keeps balances and no unspent outputs, even when "txs" is asked for.
  expect(accounts[2]).not.toHaveProperty('utxo');
  // Progress is the item's index from 0. A failed item still gets its event, with a null response
  // and the error's text, and keeps its place in the result.
  expect(heard('ui-bundle_progress', from)).toEqual([
    { progress: 0, response: accounts[0] },
    { progress: 1, response: null, error: 'The server has a fault.' },
    { progress: 2, response: accounts[2] },
  ]);
});

// Rows pair parameters with the exact error. The last has neither path nor descriptor in its
// items, which would mean a discovery for two coins at once.
test.each([
  [{ coin: 'regtest', path: [1] }, 'Parameter "path" has invalid type. "string" expected.'],
  [{ coin: 'regtest', path: "m/84'" }, 'Not a valid path'],
  [{ coin: 'regtest', descriptor: '' }, 'Parameter "descriptor" is empty.'],
  [{ coin: 'bnb', path: "m/84'/0'/0'" }, 'Veskar settings not found in coins.json'],
  [{ bundle: [{ coin: 'btc' }, { coin: 'ltc' }] }, 'Discovery for multiple coins in not supported'],
])('an account can not be read by %j', async (params, error) => {
  // The cast lets parameters through that the types would refuse.
  const response = await wallet.connect.getAccountInfo(params as never);
  expect(response).toMatchObject({ success: false, payload: { error } });
});

// Neither path nor descriptor is given, so the call offers a list and waits for a choice. The
// listener below plays the user and answers from within a progress event.
test('the user chooses an account while the list grows', async () => {
  const { connect, events } = wallet;
  const from = events.length;
  connect.on('ui-select_account', ({ type, accounts }) => {
    // The funded account is at index 0 and the first empty one at index 1, so position 1 is sent
    // and the result is m/84'/1'/1'. Being above 0 also rules out the -1 of a list that has no
    // empty account yet.
    const position = accounts?.findIndex((account: { balance?: string }) => account.balance === '0 REGTEST');
    if (type === 'progress' && position > 0) {
      connect.uiResponse({ type: 'ui-receive_account', payload: position });
    }
  });
  const params = { coin: 'regtest', details: 'txs', defaultAccountType: 'p2sh' };
  const account = await succeed(connect.getAccountInfo(params));
  expect(account).toMatchObject({ path: "m/84'/1'/1'", empty: true, utxo: [] });
  // The first event tells the account types, and those after it carry the growing list. The 50000
  // of the setup show there as 0.0005 REGTEST, which is 50000 / 100000000.
  const [start, ...progress] = heard('ui-select_account', from);
  expect(start).toMatchObject({
    type: 'start',
    accountTypes: ['p2wpkh', 'p2sh', 'p2pkh'],
    defaultAccountType: 'p2sh',
  });
  // The search goes on until the choice arrives.
  expect(progress.at(-1).accounts.slice(0, 2)).toMatchObject([
    { label: 'Account #1', type: 'p2wpkh', empty: false, balance: '0.0005 REGTEST' },
    { label: 'Account #2', type: 'p2wpkh', empty: true },
  ]);
});

// The address is first fetched silently, then used as the expected one. A wrong expectation must
// fail before any button request, while the right one leads to one.
test('an address is shown on the device only when it is the expected one', async () => {
  const { connect, events } = wallet;
  const item = { path: `${FIRST}/0/0`, coin: 'regtest' };
  const silent = await succeed(connect.getAddress({ ...item, showOnBrenik: false }));
  expect(silent).toMatchObject({ serializedPath: item.path, address: expect.stringMatching(/^bcrt1q/) });

  let from = events.length;
  const { address } = silent;
  expect(await connect.getAddress({ ...item, address: 'another' })).toMatchObject({
    payload: { code: 'Method_AddressNotMatch' },
  });
  expect(heard('ui-button', from)).toEqual([]);

  // With the event listener on, the host gets the same path and address that go with the button
  // request.
  await succeed(connect.getAddress({ ...item, address, useEventListener: true }));
  const data = { type: 'address', serializedPath: item.path, address };
  expect(heard('ui-button', from)).toMatchObject([{ code: 'ButtonRequest_Address', data }]);
  expect(heard('ui-address_validation', from)).toEqual([data]);

  // Moves the mark, so that the button requests of the previous call are not counted again.
  from = events.length;
  const bundle = [item, { path: "m/86'/0'/0'/0/0", coin: 'btc' }];
  const both = await succeed(connect.getAddress({ bundle }));
  // Showing the address changes nothing in the result.
  expect(both[0]).toEqual(silent);
  // Holds only while the simulated device starts from the same seed in every run.
  expect(both[1]!.address).toBe('bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr');
  expect(heard('ui-button', from).map(({ data }) => data.address)).toEqual(
    both.map((result) => result.address),
  );
});

test('keys are exported with the versions of their coin', async () => {
  const { connect } = wallet;
  // The second item names no coin; its Ltub prefix shows that the coin was found from the 2' in
  // the path.
  const [native, legacy] = await succeed(
    connect.getPublicKey({ bundle: [{ path: "m/84'/0'/0'", coin: 'btc' }, { path: "m/44'/2'/0'" }] }),
  );
  expect(native).toMatchObject({
    xpubSegwit:
      'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs',
    xpub: expect.stringMatching(/^xpub/),
  });
  expect(legacy!.xpub).toMatch(/^Ltub/);

  // The path has Bitcoin's 0' where Litecoin has 2', so the call is refused unless crossChain
  // allows the mix.
  const foreign = { path: "m/44'/0'/0'", coin: 'ltc' };
  expect(await connect.getPublicKey(foreign)).toMatchObject({
    payload: { error: 'Parameters "path" and "coin" do not match.' },
  });
  expect(await connect.getPublicKey({ ...foreign, crossChain: true })).toMatchObject({ success: true });
  const short = { path: "m/44'/0'", coin: 'btc' };
  expect(await connect.getPublicKey(short)).toMatchObject({ payload: { error: 'Not a valid path' } });
});

// Covers three address types, text beyond ASCII, and a message given as hexadecimal bytes.
test.each([
  ["m/44'/0'/0'/0/0", 'Hello', false],
  ["m/49'/0'/0'/0/0", 'příliš žluťoučký', false],
  ["m/84'/0'/0'/0/0", '48656c6c6f', true],
])('a message signed with %s can be verified', async (path, message, hex) => {
  const { connect } = wallet;
  const coin = 'btc';
  const { address, signature } = await succeed(connect.signMessage({ path, coin, message, hex }));
  // In the last row 48656c6c6f are the bytes of "Hello", so the plain text must verify against a
  // signature made from hex. The line break shows that white space after the signature does no
  // harm.
  const claim = { address, signature: `${signature}\n`, coin, message: hex ? 'Hello' : message };
  expect(await connect.verifyMessage(claim)).toMatchObject({ success: true });
  expect(await connect.verifyMessage({ ...claim, message: 'Bye' })).toMatchObject({ success: false });
  expect(await connect.verifyMessage({ ...claim, coin: 'none' })).toMatchObject({
    payload: { code: 'Method_UnknownCoin' },
  });
});
