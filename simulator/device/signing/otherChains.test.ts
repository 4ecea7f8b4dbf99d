/*
 * Tests the chains other than Bitcoin and Ethereum against a device called directly, without a
 * transport. Requests that need further messages get them from a script, which also records what
 * the device asked. Good requests are judged by a known address, the form of the answer or a real
 * signature check. Most refusals change one detail of a request that is otherwise accepted, so the
 * expected error can come from that detail alone.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { describe, expect, it } from 'vitest';
import type { DeviceMessage } from '../conversation.ts';
import { path, script, testDevice } from './testDevice.ts';

type Fields = DeviceMessage['message'];

/**
 * The account of the test wallet at m/44'/148'/0'. The Stellar tests reuse it as source,
 * destination and issuer, since it passes the checks on accounts.
 */
const stellarAccount = 'GB3JDWCQJCWMJ3IILWIGDTQJJC5567PGVEVXSCVPEQOTDN64VJBDQBYX';
const keyHash = new Uint8Array(21).fill(0);
/**
 * Shared by the Tezos cases; the numbers are strings, as they are in the requests.
 */
const tezosFees = { source: keyHash, fee: '10', counter: '1', gas_limit: '200', storage_limit: '0' };
const nemAddress = 'TALICE2GMA34CXHD7XLJQ536NM5UNKQHTORNNT2J';

it('derives the published Stellar address', async () => {
  const { address } = await testDevice().call('StellarGetAddress', { address_n: path("m/44'/148'/0'") });
  expect(address).toBe(stellarAccount);
});

// The patterns check prefix, alphabet and length, not the value, so a wrong key in the right form
// would still pass here.
it.each([
  ['BinanceGetAddress', "m/44'/714'/0'/0/0", { address: expect.stringMatching(/^bnb1[0-9a-z]{38}$/) }],
  ['EosGetPublicKey', "m/44'/194'/0'/0/0", { wif_public_key: expect.stringMatching(/^EOS[0-9A-Za-z]{50}$/) }],
  ['NEMGetAddress', "m/44'/43'/0'", { address: expect.stringMatching(/^N[A-Z2-7]{39}$/) }],
  ['TezosGetAddress', "m/44'/1729'/0'", { address: expect.stringMatching(/^tz1[0-9A-Za-z]{33}$/) }],
  ['TezosGetPublicKey', "m/44'/1729'/0'", { public_key: expect.stringMatching(/^edpk[0-9A-Za-z]{50}$/) }],
])('answers %s in the form of its chain', async (type, text, answer) => {
  expect(await testDevice().call(type, { address_n: path(text) })).toMatchObject(answer);
});

describe('Binance', () => {
  const address_n = path("m/44'/714'/0'/0/0");
  const order = {
    id: 'BA36F0FAD74D8F41045463E4774F328F4AF779E5-33',
    ordertype: 'LIMIT',
    price: '100000000',
    quantity: '100000000',
    sender: 'bnb1hgm0p7khfk85zpz5v0j8wnej3a90w709vhkdfu',
    side: 'BUY',
    symbol: 'ADA.B-B63_BNB',
    timeinforce: 'GTE',
  };
  const head = {
    address_n,
    msg_count: 1,
    account_number: '34',
    chain_id: 'Binance-Chain-Nile',
    sequence: '32',
    source: '1',
  };

  // The signature is checked over the literal text, so the order of keys, the spacing and the type
  // of each value all count.
  it('signs the text that the chain checks', async () => {
    const host = script({ type: 'BinanceOrderMsg', message: order });
    const { signature, public_key } = await testDevice(host).call('BinanceSignTx', head);
    // The names of the order become numbers here, LIMIT 2, BUY 1 and GTE 1, and price and quantity
    // lose their quotes. The head has no memo, which has to be signed as an empty string.
    const json = `{"account_number":"34","chain_id":"Binance-Chain-Nile","data":null,"memo":"","msgs":[{"id":"${order.id}","ordertype":2,"price":100000000,"quantity":100000000,"sender":"${order.sender}","side":1,"symbol":"ADA.B-B63_BNB","timeinforce":1}],"sequence":"32","source":"1"}`;
    // No prehash option is given, so the library hashes the text with SHA-256 itself.
    expect(secp256k1.verify(signature, utf8ToBytes(json), public_key)).toBe(true);
  });
});

describe('EOS', () => {
  const common = { account: '6138663577826885632', authorization: [{ actor: '1', permission: '1' }] };
  const head = {
    address_n: path("m/44'/194'/0'/0/0"),
    chain_id: new Uint8Array(32),
    header: {},
    num_actions: 1,
  };
  // Builds the host's answer to a request for an action: the name goes into the common part, and
  // the fields hold the payload, which may belong to a different action.
  const action = (name: string, fields: Fields) => ({
    type: 'EosTxActionAck',
    message: { common: { ...common, name }, ...fields },
  });
  // The number under which the device expects a transfer payload, as the refusal below shows.
  const transfer = '14829575313431724032';

  it('asks for unknown data until it has everything', async () => {
    const chunk = (data_size: number, size: number) =>
      action('1', { unknown: { data_size, data_chunk: new Uint8Array(size) } });
    // The chunks add up to the announced size: 2048 + 2048 + 904 = 5000.
    const host = script(chunk(5000, 2048), chunk(5000, 2048), chunk(5000, 904));
    const { signature } = await testDevice(host).call('EosSignTx', head);
    expect(signature).toMatch(/^SIG_K1_/);
    // The first question is for the action itself and names no size. The next ones name what is
    // still left: 5000 - 2048 = 2952, then 2952 - 2048 = 904.
    expect(host.asked.map(({ message }) => message.data_size)).toEqual([undefined, 2952, 904]);
  });

  it('refuses an action under the name of another', async () => {
    const quantity = { amount: '10000', symbol: '1397703940' };
    const sign = (fields: Fields) => testDevice(script(action(transfer, fields))).call('EosSignTx', head);
    // The accepted transfer comes first, to show that the refusals below are due to the payload
    // and not to the head or the name.
    expect(await sign({ transfer: { quantity } })).toHaveProperty('signature');
    await expect(sign({ refund: { owner: '1' } })).rejects.toThrow('Invalid payload of transfer');
    await expect(sign({ transfer: { quantity: { amount: '1', symbol: '4' } } })).rejects.toThrow(
      'Invalid quantity',
    );
  });
});

// Each row gives the changes to a valid request and the expected refusal, or undefined if it
// should be signed.
it.each([
  ['a transfer', {}, undefined],
  ['no payload', { transfer: undefined }, 'Exactly one payload is wanted'],
  ['a signer of its own', { transaction: { signer: new Uint8Array(32) } }, 'Invalid transaction'],
  ['a recipient of another chain', { transfer: { recipient: stellarAccount } }, 'Invalid recipient'],
])('NEM: signs or refuses %s', async (_, fields: Record<string, Fields | undefined>, refusal) => {
  // The deadline lies after the timestamp, as the device demands.
  const common = { network: 0x98, timestamp: 74649215, fee: '2000000', deadline: 74735615 };
  const transfer = { recipient: nemAddress, amount: '2000000', mosaics: [] };
  // The in test tells a row that sets transfer to undefined, and so drops the payload, from a row
  // that leaves it out and gets the valid one.
  const signed = testDevice().call('NEMSignTx', {
    transaction: { ...common, ...fields.transaction },
    transfer: 'transfer' in fields && !fields.transfer ? undefined : { ...transfer, ...fields.transfer },
  });
  if (refusal) await expect(signed).rejects.toThrow(refusal);
  else expect((await signed).signature).toHaveLength(64);
});

describe('Stellar', () => {
  // Two operations are announced, so the device asks the script twice before it can sign.
  const head = {
    source_account: stellarAccount,
    fee: 100,
    sequence_number: '1',
    timebounds_start: 0,
    timebounds_end: 0,
    memo_type: 'TEXT',
    memo_text: 'hello',
    num_operations: 2,
    network_passphrase: 'Test SDF Network ; September 2015',
  };
  const pay = { destination_account: stellarAccount, amount: '1', asset: { type: 'NATIVE' } };
  const trust = { asset: { type: 'ALPHANUM4', code: 'USD', issuer: stellarAccount }, limit: '5' };

  // Changes go to the head or to the payment. The code EUROS has five letters where ALPHANUM4
  // holds four. Replacing Y by Z keeps the account's length and alphabet, so only its checksum can
  // give the mistake away.
  it.each([
    ['in order', {}, pay, undefined],
    ['with a memo of another type', { memo_type: 'ID' }, pay, 'Invalid memo_type'],
    [
      'with a code too long for its asset',
      {},
      { ...pay, asset: { ...trust.asset, code: 'EUROS' } },
      'Invalid asset',
    ],
    [
      'to a mistyped account',
      {},
      { ...pay, destination_account: stellarAccount.replace('Y', 'Z') },
      'Invalid destination',
    ],
  ])('signs or refuses a payment %s', async (_, fields, payment, refusal) => {
    // The trust line comes first and is valid in all rows, so a bad payment is met only as the
    // second operation.
    const host = script(
      { type: 'StellarChangeTrustOp', message: trust },
      { type: 'StellarPaymentOp', message: payment },
    );
    const signed = testDevice(host).call('StellarSignTx', { ...head, ...fields });
    if (refusal) await expect(signed).rejects.toThrow(refusal);
    else expect((await signed).signature).toHaveLength(64);
  });
});

// The refused destination has 21 bytes like keyHash, so it is their value and not their number
// that is wrong. Setting and cancelling a delegate are refused when they come together.
it.each([
  ['a payment', {}, undefined],
  [
    'an implicit account with a contract id',
    { destination: { tag: 'Implicit', hash: new Uint8Array(21).fill(9) } },
    'Invalid destination',
  ],
  [
    'two manager operations',
    { parameters_manager: { set_delegate: keyHash, cancel_delegate: true } },
    'Invalid parameters_manager',
  ],
])('Tezos: signs or refuses %s', async (_, fields: Fields, refusal) => {
  const transaction = {
    ...tezosFees,
    amount: '5',
    destination: { tag: 'Implicit', hash: keyHash },
    ...fields,
  };
  const signed = testDevice().call('TezosSignTx', { branch: new Uint8Array(32), transaction });
  // The signature comes as text with its prefix, not as the raw 64 bytes the NEM and Stellar tests
  // count.
  if (refusal) await expect(signed).rejects.toThrow(refusal);
  else expect((await signed).signature).toMatch(/^edsig/);
});
