/*
 * Checks the address and public key calls of several chains: what they answer, which events the
 * host hears on the way, and how bad parameters are refused. Most tests call through one host with
 * a connected device, which they share, while two build a method with `find` alone and need no
 * exchange. The event list is emptied before each test, so a test that counts events sees just
 * what its own call caused.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { MethodCall } from '../client/createClient.ts';
import { METHOD_NAMES, type MethodName } from '../message/index.ts';
import { startHost } from '../test/startHost.ts';
import { succeed } from '../test/startWallet.ts';
import { find } from './methods/index.ts';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost();
  await host.connected();
});
afterAll(() => host.stop());

beforeEach(() => {
  // Emptied in place, so that `host.events` stays the same array and the helper below goes on
  // reading the right one.
  host.events.length = 0;
});
/**
 * The cast gives up the parameter types of the single methods, so that one table can drive several
 * of them, also with parameters that are wrong on purpose.
 */
const call = (method: MethodName, params: object) => (host.connect[method] as MethodCall)(params);
const eventsOf = (wanted: string) =>
  host.events.filter(({ type }) => type === wanted).map(({ payload }) => payload);

const ethereum = "m/44'/60'/0'/0/0";
/**
 * The address that belongs to the path above, in mixed case; the comparison test further down
 * derives its variants from it.
 */
const OWN = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';

describe('shows an address on the device', () => {
  // The last column is a pattern or a full address. `stringMatching` takes both, and a plain
  // string has to occur in the address.
  test.each([
    ['binanceGetAddress', "m/44'/714'/0'/0/0", /^bnb1/],
    ['ethereumGetAddress', ethereum, OWN],
    ['nemGetAddress', "m/44'/43'/0'", /^N/],
    ['rippleGetAddress', "m/44'/144'/0'/0/0", 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3'],
    ['stellarGetAddress', "m/44'/148'/0'", 'GB3JDWCQJCWMJ3IILWIGDTQJJC5567PGVEVXSCVPEQOTDN64VJBDQBYX'],
    ['tezosGetAddress', "m/44'/1729'/0'", /^tz1/],
  ] as const)('%s', async (method, path, form) => {
    const result = await succeed(call(method, { path }));
    expect(result).toMatchObject({ serializedPath: path, address: expect.stringMatching(form) });
    // The host knows which address to expect there.
    const data = { type: 'address', serializedPath: path, address: result.address };
    // An array in `toMatchObject` has to match in length too, so this also proves that the device
    // asked for one button and no more.
    expect(eventsOf('ui-button')).toMatchObject([{ code: 'ButtonRequest_Address', data }]);
    expect(eventsOf('ui-bundle_progress')).toEqual([]);
  });
});

// The same path is read for two networks, and the first letter tells them apart: 0 gives `N` and
// 152 gives `T`. With `showOnBrenik` off no button is asked for, and the progress events carry the
// index of the item, 0 and then 1.
test('an address of another network, and several at once, without the screen', async () => {
  const path = "m/44'/43'/0'";
  const bundle = [0, 152].map((network) => ({ path, network, showOnBrenik: false }));
  const addresses = await succeed(host.connect.nemGetAddress({ bundle }));
  expect(addresses.map(({ address }) => address[0])).toEqual(['N', 'T']);
  expect(eventsOf('ui-bundle_progress')).toEqual(
    addresses.map(({ address }, progress) => ({ progress, response: { address } })),
  );
  expect(eventsOf('ui-button')).toEqual([]);
});

// For Ethereum neither the case nor a missing `0x` matters, but a changed digit does: `replace`
// turns the first 9 into 8, so `0x9858…` becomes `0x8858…`. A Ripple address in small letters is a
// different address.
test.each([
  ['ethereumGetAddress', ethereum, OWN.toUpperCase(), true],
  ['ethereumGetAddress', ethereum, OWN.slice(2).toLowerCase(), true],
  ['ethereumGetAddress', ethereum, OWN.replace('9', '8'), false],
  ['rippleGetAddress', "m/44'/144'/0'/0/0", 'rhsmgqekvnjmpgws8xubotbiaabwxzn5v3', false],
  ['rippleGetAddress', "m/44'/144'/0'/0/0", '', false],
] as const)('%s of %s: "%s" is the same address: %s', async (method, path, address, isSame) => {
  // `listenToDevice` posts `ui-address_validation` in the silent case, when the device wants an
  // address confirmed and the method's `useUi` is off.
  const response = await call(method, { path, address, useEventListener: true });
  expect(response.success).toBe(isSame);
  // What doesn't match is never shown.
  expect(eventsOf('ui-address_validation')).toHaveLength(isSame ? 1 : 0);
  if (!isSame) expect(response).toMatchObject({ payload: { code: 'Method_AddressNotMatch' } });
});

// The last column counts the button requests. The items don't set `showOnBrenik`, so the count
// shows what the method does by default.
describe('gives a public key, and shows it where that is the rule', () => {
  test.each([
    ['binanceGetPublicKey', "m/44'/714'/0'/0/0", { publicKey: expect.stringMatching(/^0[23]/) }, 1],
    ['eosGetPublicKey', "m/44'/194'/0'/0/0", { wifPublicKey: expect.stringMatching(/^EOS/) }, 1],
    ['ethereumGetPublicKey', "m/44'/60'/0'", { xpub: expect.stringMatching(/^xpub/), depth: 3 }, 0],
    ['tezosGetPublicKey', "m/44'/1729'/0'", { publicKey: expect.stringMatching(/^edpk/) }, 1],
    ['cardanoGetPublicKey', "m/1852'/1815'/0'", { node: expect.objectContaining({ depth: 3 }) }, 0],
  ] as const)('%s', async (method, path, key, shown) => {
    const [result] = await succeed(call(method, { bundle: [{ path }] }));
    expect(result).toMatchObject({ serializedPath: path, ...key });
    expect(eventsOf('ui-button')).toHaveLength(shown);
    // A bundle of one still reports its progress, unlike a bare `path` in the address test above.
    expect(eventsOf('ui-bundle_progress')).toMatchObject([{ progress: 0 }]);
  });
});

// Nothing is sent here: `find` builds the method from the payload, and its `info` and firmware
// range can be read at once. The last column is the `min` of the range's second entry.
describe('says what is asked for, and refuses the first model where the chain does', () => {
  const item = (path: string) => ({ path });
  // Account numbers are shown counting from one, so the hardened `2'` of the third path becomes
  // "account #3".
  const [eth, classic, unknown] = [ethereum, "m/44'/61'/0'/0/0", "m/44'/9999'/2'"].map(item);
  const ropsten = item("m/44'/1'/0'/0/0");
  test.each([
    ['rippleGetAddress', unknown, 'Export Ripple address for account #3', '0'],
    ['rippleGetAddress', { bundle: [eth, eth] }, 'Export multiple Ripple addresses', '0'],
    [
      'nemGetAddress',
      { ...unknown, network: 200 },
      'Export NEM address for account #3 on Unknown network',
      '1.6.2',
    ],
    ['ethereumGetAddress', eth, 'Export Ethereum address', '1.8.0'],
    ['ethereumGetAddress', ropsten, 'Export Testnet address', '1.8.0'],
    ['ethereumGetAddress', unknown, 'Export  address', '1.0.0'],
    ['ethereumGetPublicKey', { bundle: [eth, unknown] }, 'Export multiple Ethereum public keys', '1.8.0'],
    ['ethereumGetAddress', { bundle: [eth, classic] }, 'Export multiple addresses', '1.8.0'],
  ])('%s %o: %s', (method, params, info, min) => {
    const { firmwareRange, ...found } = find({ payload: { method, ...params } });
    expect(found.info).toBe(info);
    expect(firmwareRange[1].min).toBe(min);
  });
});

// The three methods have to refuse the same parameters with the same words, whether they read
// addresses or public keys.
test.each([
  ['Not a valid path', { path: "m/44'/60'" }],
  ['Path cannot contain negative values', { path: [44, 60, -1] }],
  ['Parameter "path" is missing.', {}],
  ['Parameter "bundle" is empty.', { bundle: [] }],
  ['Parameter "showOnBrenik" has invalid type. "boolean" expected.', { path: ethereum, showOnBrenik: 1 }],
])('refuses with "%s"', async (error, params) => {
  for (const method of ['rippleGetAddress', 'ethereumGetAddress', 'ethereumGetPublicKey'] as const) {
    const response = await call(method, params);
    expect(response).toMatchObject({ success: false, payload: { error, code: 'Method_InvalidParameter' } });
  }
});

// The methods are picked by the prefix of their name, so a new one of these chains is tested
// without being listed here.
test('each method refuses a path that is too short for its chain', () => {
  const methods = METHOD_NAMES.filter((name) =>
    /^(ethereum|ripple|binance|eos|nem|stellar|tezos)/.test(name),
  );
  // Fills in what the various methods require besides the path, so that the refusal comes from the
  // path and not from a missing parameter.
  const fields = { message: '', transaction: {}, networkPassphrase: '', branch: '', operation: {} };
  for (const method of methods.filter((name) => name !== 'ethereumVerifyMessage')) {
    // The second argument of `expect` names the method in the report when the loop fails.
    expect(() => find({ payload: { method, path: "m/44'/0'", ...fields } }), method).toThrow(
      'Not a valid path',
    );
  }
});

test('a chain that no device serves any more is refused', async () => {
  const response = await host.connect.liskDeprecated();
  expect(response).toMatchObject({ success: false, payload: { error: 'ui-device_firmware_unsupported' } });
});
