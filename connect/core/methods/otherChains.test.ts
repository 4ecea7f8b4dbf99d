/*
 * Runs the signing methods of Binance, EOS, NEM, Stellar and Tezos against one host and device,
 * which the tests share from the first to the last. A spy on the transport records what goes to
 * the device, so a test can check the converted fields as well as the answer. The record is
 * emptied before each test, and `getSent` narrows it to the messages of one chain. Tables of bad
 * input check the exact error that a caller gets.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { BridgeV2 } from '@orvel/transport';
import { createBase58check } from '@scure/base';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import type { MethodParams } from '../../client/createClient.ts';
import type { Device } from '../../device/index.ts';
import { handleDevice } from '../../test/person.ts';
import { startHost } from '../../test/startHost.ts';
import { succeed } from '../../test/startWallet.ts';
import { find } from './index.ts';

let host: Awaited<ReturnType<typeof startHost>>;
/**
 * Without a replacement the spy still calls the real method, so messages do reach the device.
 * Sitting on the prototype, it covers instances that are created later, when the host starts.
 */
const sent = vi.spyOn(BridgeV2.prototype, 'call');
/** The messages of a chain that have gone to the device. */
const getSent = (chain: string) =>
  sent.mock.calls.filter(([, name]) => name.startsWith(chain)).map(([, name, fields]) => ({ name, fields }));

beforeAll(async () => {
  host = await startHost({ auto: false });
  handleDevice(host);
  await host.connected();
});
// Clears the recorded calls but leaves the spy in place. Several tests pick messages by position
// and would otherwise find those of an earlier test.
beforeEach(() => {
  sent.mockClear();
});
afterAll(() => host.stop());

describe('Binance', () => {
  const path = "m/44'/714'/0'/0/0";
  const sender = 'bnb1hgm0p7khfk85zpz5v0j8wnej3a90w709vhkdfu';
  const coins = [{ amount: 5, denom: 'BNB' }];
  const transfer = { inputs: [{ address: sender, coins }], outputs: [{ address: sender, coins }] };
  const cancelOrder = { refid: 'BA36F0FA-33', sender, symbol: 'ADA.B-B63_BNB' };

  // The input names `cancelOrder` before `transfer`, yet the signed text must list the transfer
  // first: the order of the caller's keys has no influence.
  test('signs the text that the chain checks, the transfer first', async () => {
    const transaction = { chain_id: 'Binance-Chain-Nile', account_number: 34, cancelOrder, transfer };
    const { signature, public_key } = await succeed(
      host.connect.binanceSignTransaction({ path, transaction }),
    );
    const party = `[{"address":"${sender}","coins":[{"amount":5,"denom":"BNB"}]}]`;
    // Keys stand in alphabetical order at each level, without spaces. Account number 34 is written
    // as the text "34", and the memo, sequence and source that the caller left out appear with
    // their defaults.
    const json = `{"account_number":"34","chain_id":"Binance-Chain-Nile","data":null,"memo":"","msgs":[{"inputs":${party},"outputs":${party}},{"refid":"BA36F0FA-33","sender":"${sender}","symbol":"ADA.B-B63_BNB"}],"sequence":"0","source":"0"}`;
    // The signature covers the exact bytes, so a single different character in the text above
    // would give false.
    expect(secp256k1.verify(hexToBytes(signature), utf8ToBytes(json), hexToBytes(public_key))).toBe(true);
  });

  // Each row overrides part of a default that has no message itself. The row with the path as
  // numbers therefore also shows that the path is checked before the messages.
  test.each([
    ['Transaction does not have any message', { transaction: { chain_id: 'a' } }],
    ['Parameter "path" has invalid type. "string" expected.', { path: [44, 714, 0] }],
    ['Parameter "inputs" is empty.', { transaction: { chain_id: 'a', transfer: { inputs: [] } } }],
  ])('refuses with "%s"', async (error, changes) => {
    const params = { path, transaction: { chain_id: 'a' }, ...changes };
    const response = await host.connect.binanceSignTransaction(params as typeof params & { path: string });
    expect(response).toMatchObject({ success: false, payload: { error } });
  });
});

describe('EOS', () => {
  const path = "m/44'/194'/0'/0/0";
  const authorization = [{ actor: 'alice', permission: 'active' }];
  const header = {
    expiration: '2018-07-14T10:43:28',
    refBlockNum: 6439,
    refBlockPrefix: 2995713264,
    maxNetUsageWords: 0,
    maxCpuUsageMs: 0,
    delaySec: 0,
  };
  const pay = {
    account: 'eosio.token',
    name: 'transfer',
    authorization,
    data: { from: 'alice', to: 'zzzzzzzzzzzzz', quantity: '1.0000 EOS', memo: '' },
  };
  // Returns the raw response, so that tests can look at failures too. The chain id is 32 bytes,
  // written as 64 hex digits.
  const sign = (...actions: MethodParams<'eosSignTransaction'>['transaction']['actions']) =>
    host.connect.eosSignTransaction({ path, transaction: { chainId: '01'.repeat(32), header, actions } });

  // The action in the middle is one whose fields the device can't read, so its 5000 bytes travel
  // raw, in pieces. A known action stands on either side of it to show that the order survives.
  test('signs what the device knows, and hands over the rest as it asks for it', async () => {
    const unknown = { account: 'somebody', name: 'dosomething', authorization, data: '00'.repeat(5000) };
    const { signature } = await succeed(sign(pay, unknown, pay));
    expect(signature).toMatch(/^SIG_K1_/);

    // Messages come in the order of sending: the header, the first transfer, then the pieces of
    // the unknown action and the last transfer.
    const [head, transfer, ...chunks] = getSent('Eos').map(({ fields }) => fields);
    // `Date.UTC` counts months from 0, so 6 is July, and gives milliseconds. The expiration has no
    // time zone and must be read as UTC, whatever the machine's own zone.
    expect(head!.header.expiration).toBe(Date.UTC(2018, 6, 14, 10, 43, 28) / 1000);
    // Names are packed into 64 bits and kept as text, since a number would lose digits above 2^53.
    // Thirteen times "z" sets every bit, which is 2^64 - 1. "1.0000 EOS" has four decimals, hence
    // the amount 10000; the symbol is 0x534f4504, the letters S, O and E above the precision 4.
    expect(transfer).toMatchObject({
      common: { account: '6138663591592764928' },
      transfer: { receiver: '18446744073709551615', quantity: { amount: '10000', symbol: '1397703940' } },
    });
    // Two hex digits make a byte: 2048 + 2048 + 904 = 5000. The last message is the second
    // transfer, which has no `unknown`, and undefined / 2 is NaN.
    expect(chunks.map((ack) => ack.unknown?.data_chunk.length / 2)).toEqual([2048, 2048, 904, Number.NaN]);
  });

  // Wraps one key in an otherwise valid `updateauth`, so that the key alone decides whether
  // signing succeeds.
  const setKey = (key: string) => {
    const auth = { threshold: 1, keys: [{ weight: 1, key }], accounts: [], waits: [] };
    const data = { account: 'alice', permission: 'active', parent: 'owner', auth };
    return sign({ account: 'eosio', name: 'updateauth', authorization, data });
  };
  test('gives an account only a key that is whole and of the kind that the device knows', async () => {
    // The device's own key serves as the good one, which the bad keys below are derived from.
    const { wifPublicKey: good } = await succeed(host.connect.eosGetPublicKey({ path }));
    await succeed(setKey(good));
    // Swaps the last character for one that is sure to differ, so the length and prefix stay right
    // and only the checksum fails.
    const mistyped = good.replace(/.$/, (last) => (last === '1' ? '2' : '1'));
    // Besides the mistyped key, these are a good key under a prefix that its checksum wasn't made
    // for, one marked as of another curve, and no key at all.
    for (const bad of [mistyped, good.replace('EOS', 'PUB_K1_'), `PUB_R1_${good}`, '']) {
      const payload = { code: 'Method_InvalidParameter', error: expect.stringContaining(bad) };
      expect(await setKey(bad)).toMatchObject({ success: false, payload });
    }
  });

  // For an action that the device knows, the data must be an object with its fields. The text
  // 'abcd' has none of them, so the first one read is undefined.
  test.each([
    ['. Asset must begin with a number', { ...pay.data, quantity: 'EOS 1' }],
    [', "undefined" should be a string', 'abcd'],
    ['. Expected string containing asset, got: number', { ...pay.data, quantity: 1 }],
  ])('refuses with "Eos serialization error%s"', async (error, data) => {
    const payload = { error: `Eos serialization error${error}` };
    expect(await sign({ ...pay, data })).toMatchObject({ success: false, payload });
  });
});

describe('NEM', () => {
  const path = "m/44'/43'/0'";
  // The shift makes this version negative, as a signed 32-bit number; the test still expects 0x98
  // as the network.
  const common = { version: (0x98 << 24) | 1, timeStamp: 74649215, fee: 2_000_000, deadline: 74735615 };
  const recipient = 'TALICE2GMA34CXHD7XLJQ536NM5UNKQHTORNNT2J';
  const key = 'a0'.repeat(32);
  const mosaicId = { namespaceId: 'hellom', name: 'Hello mosaic' };
  const mosaicDefinition = {
    id: mosaicId,
    description: 'lorem',
    properties: [
      { name: 'divisibility', value: '4' },
      { name: 'initialSupply', value: '200' },
      { name: 'supplyMutable', value: 'false' },
      { name: 'transferable', value: 'true' },
    ],
  };
  const levy = { type: 1, fee: 2, recipient, mosaicId };
  // Has a public key although its message isn't encrypted. The first row below expects the key to
  // be dropped, the second changes the type to 2 and expects it to be sent.
  const transfer = {
    ...common,
    type: 0x0101,
    recipient,
    amount: 5,
    message: { type: 1, payload: 'aa', publicKey: key },
  };

  // Each row gives the name of the part that the device message must have, the fields of the
  // transaction, and what to find in that part. An empty object asks only that the part is there.
  test.each([
    ['transfer', transfer, { payload: 'aa', public_key: undefined }],
    ['transfer', { ...transfer, message: { ...transfer.message, type: 2 } }, { public_key: key }],
    ['importance_transfer', { type: 0x0801, importanceTransfer: { mode: 1, publicKey: key } }, {}],
    [
      'aggregate_modification',
      {
        type: 0x1001,
        modifications: [{ modificationType: 2, cosignatoryAccount: key }],
        minCosignatories: { relativeChange: -1 },
      },
      { modifications: [{ type: 'CosignatoryModification_Delete', public_key: key }], relative_change: -1 },
    ],
    [
      'provision_namespace',
      { type: 0x2001, newPart: 'abc', parent: '', rentalFeeSink: recipient, rentalFee: 1 },
      {},
    ],
    [
      'mosaic_creation',
      { type: 0x4001, mosaicDefinition, creationFeeSink: recipient, creationFee: 1 },
      { definition: { supply: 200, mutable_supply: false, transferable: true } },
    ],
    [
      'mosaic_creation',
      {
        type: 0x4001,
        mosaicDefinition: { ...mosaicDefinition, levy },
        creationFeeSink: recipient,
        creationFee: 1,
      },
      { definition: { levy: 'MosaicLevy_Absolute', levy_mosaic: 'Hello mosaic' } },
    ],
    ['supply_change', { type: 0x4002, mosaicId, supplyType: 2, delta: 1 }, { type: 'SupplyChange_Decrease' }],
  ])('signs a %s, also as one of several signers', async (name, fields, converted) => {
    const transaction = { ...common, ...fields };
    expect(await succeed(host.connect.nemSignTransaction({ path, transaction }))).toHaveProperty('signature');
    // The same transaction is signed again inside a cosigning wrapper. Its signer is named by key,
    // because the path belongs to the wrapper.
    const wrapper = { ...common, type: 0x1002, otherTrans: { ...transaction, signer: key } };
    await succeed(host.connect.nemSignTransaction({ path, transaction: wrapper }));

    // The two requests were awaited one after the other, so the first message is that of the plain
    // transaction. The converted part must be the same in both.
    const [alone, together] = getSent('NEM').map((message) => message.fields);
    expect(alone).toMatchObject({ transaction: { network: 0x98 }, [name]: converted });
    expect(together).toMatchObject({ cosigning: true, multisig: { signer: key }, [name]: converted });
  });

  test('refuses a type that it does not know', async () => {
    const response = await host.connect.nemSignTransaction({ path, transaction: { ...common, type: 1 } });
    expect(response).toMatchObject({ success: false, payload: { error: 'Unknown transaction type' } });
  });
});

describe('Stellar', () => {
  const path = "m/44'/148'/0'";
  const source = 'GB3JDWCQJCWMJ3IILWIGDTQJJC5567PGVEVXSCVPEQOTDN64VJBDQBYX';
  const native = { type: 0 } as const;
  const dollar = { type: 1, code: 'USD', issuer: source } as const;
  const offer = { buying: native, selling: dollar, amount: '5', price: { n: 1, d: 2 } };
  const exchange = { sendAsset: native, destination: source, destAsset: dollar, path: [dollar] };
  const payment = { type: 'payment', destination: source, asset: native, amount: '5' } as const;
  type Transaction = MethodParams<'stellarSignTransaction'>['transaction'];
  const head = { source, fee: 100, sequence: '4294967296', timebounds: { minTime: 0, maxTime: 0 } };
  const networkPassphrase = 'Test SDF Network ; September 2015';
  // A field given as undefined also overrides the default from `head`; the row on timebounds below
  // depends on that.
  const sign = (transaction: Partial<Transaction>) =>
    host.connect.stellarSignTransaction({
      path,
      networkPassphrase,
      transaction: { ...head, ...transaction } as Transaction,
    });

  // Holds one operation of each kind, with the optional `source` on the last alone.
  test('signs every operation, in its order', async () => {
    const operations: Transaction['operations'] = [
      { type: 'createAccount', destination: source, startingBalance: '5' },
      payment,
      { type: 'pathPaymentStrictReceive', ...exchange, sendMax: '6', destAmount: '5' },
      { type: 'pathPaymentStrictSend', ...exchange, sendAmount: '6', destMin: '5' },
      { type: 'createPassiveSellOffer', ...offer },
      { type: 'manageSellOffer', ...offer },
      { type: 'manageBuyOffer', ...offer, offerId: '7' },
      {
        type: 'setOptions',
        homeDomain: 'orvel.example',
        signer: { type: 2, key: 'ab'.repeat(32), weight: 1 },
      },
      { type: 'changeTrust', line: dollar },
      { type: 'allowTrust', trustor: source, assetType: 1, assetCode: 'USD', authorize: 1 },
      { type: 'accountMerge', destination: source },
      { type: 'manageData', name: 'key', value: 'ff' },
      { type: 'bumpSequence', source, bumpTo: '4294967297' },
    ];
    const signed = await succeed(sign({ operations, memo: { type: 1, text: 'hello' } }));
    expect(signed).toMatchObject({ publicKey: expect.stringMatching(/^[0-9a-f]{64}$/) });

    const messages = getSent('Stellar');
    // The first message is the header. Of the others, 'StellarPaymentOp' is cut to 'Payment' and
    // compared in lower case, because the caller's types begin with a small letter.
    const names = messages.slice(1).map(({ name }) => name.slice('Stellar'.length, -'Op'.length));
    expect(names.map((name) => name.toLowerCase())).toEqual(operations.map(({ type }) => type.toLowerCase()));
    // Selling without an `offerId` sends 0, the buying offer keeps its '7', and the passive offer
    // has no such field at all.
    expect(messages.map(({ fields }) => fields.offer_id).filter((id) => id !== undefined)).toEqual([0, '7']);
  });

  // In the first row a valid payment precedes the unknown operation. That nothing was sent shows
  // that the whole list is checked before the header goes out.
  test.each([
    ['Unknown operation type "inflation"', { operations: [payment, { type: 'inflation' }] }],
    [
      'Parameter "amount" has invalid value "0.5". Integer representation expected.',
      { operations: [{ ...payment, amount: '0.5' }] },
    ],
    ['Parameter "operations" is empty.', { operations: [] }],
    [
      'transformSignMessage: Unspecified timebounds are not supported',
      { timebounds: undefined, operations: [payment] },
    ],
  ])('refuses with "%s" before the device asks anything', async (error, changes) => {
    const response = await sign(changes as Partial<Transaction>);
    expect(response).toMatchObject({ success: false, payload: { error } });
    expect(getSent('Stellar')).toEqual([]);
  });

  test('refuses an operation that came after the firmware', async () => {
    const transaction = { operations: [payment, { type: 'manageBuyOffer', ...offer }] };
    const payload = { method: 'stellarSignTransaction', path, networkPassphrase, transaction };
    // Builds the method directly, without the host, so that the test can give it a device of its
    // own.
    const method = find({ payload });
    // Claims every version except 2.4.3, so only what needs that version is refused. The object
    // has no other method: sending the payment first would fail with a different error.
    method.device = { atLeast: ([, sorn]: string[]) => sorn !== '2.4.3' } as unknown as Device;
    await expect(method.run()).rejects.toThrow('Feature manageBuyOffer not supported by device firmware');
  });
});

describe('Tezos', () => {
  const path = "m/44'/1729'/0'";
  const base58check = createBase58check(sha256);
  /** Made of a prefix, by which the letters at the start come out, and of so many bytes. */
  const make = (prefix: number[], size: number) =>
    base58check.encode(Uint8Array.of(...prefix, ...new Array<number>(size).fill(7)));
  const branch = make([1, 52], 32);
  const source = make([6, 161, 159], 20);
  const contract = make([2, 90, 121], 20);
  // Keeps the prefix and length of a valid address and breaks only its checksum.
  const mistyped = source.replace(/.$/, (last) => (last === '1' ? '2' : '1'));
  const fees = { source, fee: 10, counter: 1, gas_limit: 200, storage_limit: 0 };
  const transaction = { ...fees, destination: contract, amount: 0 };
  // Puts a contract call into an otherwise complete transaction, whose own amount is 0.
  const manage = (parameters_manager: object) => ({ transaction: { ...transaction, parameters_manager } });
  const sign = (operation: MethodParams<'tezosSignTransaction'>['operation']) =>
    host.connect.tezosSignTransaction({ path, branch, operation });

  // Not cancelling and naming no new delegate asks for no change, so `parameters_manager` must
  // then be undefined rather than an empty call.
  test.each([
    ['a payment to a contract', { transaction }, { destination: { tag: 'Originated' } }],
    [
      'a new delegate',
      manage({ set_delegate: source, cancel_delegate: false }),
      { parameters_manager: { set_delegate: expect.anything() } },
    ],
    [
      'the end of a delegation',
      manage({ cancel_delegate: true }),
      { parameters_manager: { cancel_delegate: true } },
    ],
    ['a delegation that goes on', manage({ cancel_delegate: false }), { parameters_manager: undefined }],
    [
      'a transfer out of a contract',
      manage({ transfer: { amount: 5, destination: source } }),
      { parameters_manager: { transfer: { destination: { tag: 'Implicit' }, amount: 5 } } },
    ],
  ])('signs %s', async (_, operation, converted) => {
    expect(await succeed(sign(operation))).toMatchObject({ signature: expect.stringMatching(/^edsig/) });
    // Takes the first Tezos message of this test, which is the signing request.
    expect(getSent('Tezos')[0]!.fields.transaction).toMatchObject(converted);
  });

  test('signs a reveal with an origination and a delegation', async () => {
    // A reveal needs a well-formed public key, so the test fetches the device's own.
    const { publicKey } = await succeed(host.connect.tezosGetPublicKey({ path, showOnBrenik: false }));
    const reveal = { ...fees, public_key: publicKey };
    const origination = { ...fees, balance: 5, script: '0000', delegate: source };
    await succeed(sign({ reveal, origination, delegation: { ...fees, delegate: source } }));
  });

  // 'tz9abc' already fails as an address, while the mistyped source looks like one and is caught
  // by its checksum. An amount as text is refused even where its digits are valid.
  test.each([
    ['Wrong Tezos publicKeyHash address', { transaction: { ...transaction, destination: 'tz9abc' } }],
    [`"${mistyped}" is mistyped`, { transaction: { ...transaction, source: mistyped } }],
    ['Wrong Tezos publicKey', { reveal: { ...fees, public_key: 'abcd' } }],
    [
      'Parameter "amount" has invalid type. "number" expected.',
      { transaction: { ...transaction, amount: '5' } },
    ],
  ])('refuses with "%s"', async (error, operation) => {
    const response = await sign(operation as MethodParams<'tezosSignTransaction'>['operation']);
    expect(response).toMatchObject({ success: false, payload: { error } });
  });
});
