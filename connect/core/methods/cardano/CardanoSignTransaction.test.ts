/*
 * Signs Cardano transactions through a running host and checks both the messages sent and the
 * signatures returned. One firmware takes the transaction item by item, the older one takes it
 * whole, so there is a group for each. The tests vary one shared transaction by spreading changes
 * over it. A spy on the bridge records the calls, and is cleared before each test so that
 * `getSent` shows the messages of that test alone.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { hexToBytes } from '@noble/hashes/utils.js';
import { BridgeV2 } from '@orvel/transport';
import { bech32 } from '@scure/base';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { CARDANO } from '../../../constants/index.ts';
import { startHost } from '../../../test/startHost.ts';
import { succeed } from '../../../test/startWallet.ts';
import type { CardanoSignTransactionParams } from './readParams.ts';

const { CardanoCertificateType: CERTIFICATE, CardanoPoolRelayType: RELAY } = CARDANO;
const { CardanoTxSigningMode: MODE, CardanoAddressType: ADDRESS } = CARDANO;

/**
 * Two digits make one byte, so the default of 28 gives 56 digits and a length of 32 gives 64.
 */
const hash = (byte: string, length = 28) => byte.repeat(length);
const first = "m/1852'/1815'/0'/0/0";
const second = "m/1852'/1815'/0'/0/1";
const staking = "m/1852'/1815'/0'/2/0";
const owner = "m/1852'/1815'/1'/2/0";
const byron = "m/44'/1815'/0'/0/0";
const somebody = 'Ae2tdPwUPEZ5YUb8sM3eS8JqKgrRLzhiu71crfuH2MFtqaYr5ACNRdsswsZ';

/**
 * One owner is given by path and one by hash, because exactly one path is required. The relays
 * cover an IP host, a single name and multiple names.
 */
const pool = {
  poolId: hash('01'),
  vrfKeyHash: hash('02', 32),
  pledge: '500000000',
  cost: '340000000',
  margin: { numerator: '1', denominator: '2' },
  rewardAccount: bech32.encode('stake', bech32.toWords(hexToBytes(`e1${hash('0a')}`)), false),
  owners: [{ stakingKeyPath: owner }, { stakingKeyHash: hash('03') }],
  relays: [
    {
      type: RELAY.SINGLE_HOST_IP,
      ipv4Address: '192.168.0.1',
      ipv6Address: '2001:db8::ff00:42:8329',
      port: 3000,
    },
    { type: RELAY.SINGLE_HOST_NAME, hostName: 'relay.example', port: 3000 },
    { type: RELAY.MULTIPLE_HOST_NAME, hostName: 'relays.example' },
  ],
  metadata: { url: 'https://pool.example', hash: hash('04', 32) },
};

/**
 * The caller picks the field for the quantity: `amount` in outputs, `mintAmount` for minting. With
 * `{}` the token has neither, which the older firmware's group uses as a refusal.
 */
const token = (fields: object) => [
  { policyId: hash('05'), tokenAmounts: [{ assetNameBytes: '74', ...fields }] },
];

/** Everything that devices have signed since they know tokens and votes. */
const transaction: CardanoSignTransactionParams = {
  signingMode: MODE.ORDINARY_TRANSACTION,
  inputs: [first, second, first].map((path, prev_index) => ({ prev_hash: hash('06', 32), prev_index, path })),
  outputs: [
    { address: somebody, amount: '3000000', tokenBundle: token({ amount: '7' }) },
    {
      addressParameters: { addressType: ADDRESS.BASE, path: first, stakingPath: staking },
      amount: '1000000',
      tokenBundle: [],
    },
  ],
  fee: '170000',
  ttl: '7000000',
  certificates: [
    { type: CERTIFICATE.STAKE_REGISTRATION, path: "m/1852'/1815'/2'/2/0" },
    { type: CERTIFICATE.STAKE_DELEGATION, path: staking, pool: hash('01') },
    { type: CERTIFICATE.STAKE_POOL_REGISTRATION, poolParameters: pool },
  ],
  withdrawals: [{ path: staking, amount: '1000' }],
  validityIntervalStart: '6000000',
  protocolMagic: CARDANO.PROTOCOL_MAGICS.mainnet,
  networkId: CARDANO.NETWORK_IDS.mainnet,
};

/**
 * The reward key goes in as `stakingPath` or as `path`, since the firmware decides which field it
 * is looked for in.
 */
const getVote = (rewardPath: object) => ({
  catalystRegistrationParameters: {
    votingPublicKey: hash('07', 32),
    stakingPath: staking,
    rewardAddressParameters: { addressType: ADDRESS.REWARD, ...rewardPath },
    nonce: '22634813',
  },
});

type Host = Awaited<ReturnType<typeof startHost>>;
let host: Host;
/**
 * The spy still passes calls on to the real bridge, so the host works as usual while being
 * watched.
 */
const sent = vi.spyOn(BridgeV2.prototype, 'call');
/** What has gone to the device, but for what every call has. */
const getSent = () =>
  sent.mock.calls
    .map(([, name, fields]) => ({ name: name.replace(/^Cardano/, ''), fields }))
    .filter(({ name }) => !['Initialize', 'GetFeatures', 'ButtonAck', 'GetAddress'].includes(name));

/**
 * Registers hooks in the `describe` that calls it, so a group has one host for all its tests and
 * stops it at the end.
 */
const start = (firmware: string) => {
  beforeAll(async () => {
    host = await startHost({ firmware });
    await host.connected();
  });
  beforeEach(() => {
    sent.mockClear();
  });
  afterAll(() => host.stop());
};

/**
 * Besides the error, this checks that no signing message went out: bad parameters have to be found
 * before the device is asked to sign.
 */
const refuse = async (params: object, error: string) => {
  const response = await host.connect.cardanoSignTransaction(params as CardanoSignTransactionParams);
  expect(response).toMatchObject({ success: false, payload: { error, code: 'Method_InvalidParameter' } });
  expect(getSent()).toEqual([]);
};

/**
 * Gives one boolean per witness, in their order, by checking its signature over the transaction's
 * hash with its own public key. The expected arrays therefore also fix the number of witnesses.
 */
const verify = ({
  hash: message,
  witnesses,
}: {
  hash: string;
  witnesses: { signature: string; pubKey: string }[];
}) =>
  witnesses.map(({ signature, pubKey }) =>
    ed25519.verify(hexToBytes(signature), hexToBytes(message), hexToBytes(pubKey)),
  );

describe('with firmware 2.4.3', () => {
  start('2.4.3');

  test('sends every item in its place, and asks each key once', async () => {
    const signed = await succeed(
      host.connect.cardanoSignTransaction({
        ...transaction,
        auxiliaryData: getVote({ stakingPath: staking }),
        mint: token({ mintAmount: '-7' }),
        additionalWitnessRequests: [second, byron],
      }),
    );
    const messages = getSent();
    // The order is part of the protocol. An item is followed by its own parts: the first output by
    // its group and token, the pool certificate by two owners and three relays. The second output
    // has an empty bundle and so sends nothing more.
    expect(messages.map(({ name }) => name)).toEqual([
      'SignTxInit',
      ...['TxInput', 'TxInput', 'TxInput'],
      ...['TxOutput', 'AssetGroup', 'Token', 'TxOutput'],
      ...['TxCertificate', 'TxCertificate', 'TxCertificate', 'PoolOwner', 'PoolOwner'],
      ...['PoolRelayParameters', 'PoolRelayParameters', 'PoolRelayParameters'],
      'TxWithdrawal',
      ...['TxAuxiliaryData', 'TxHostAck'],
      ...['TxMint', 'AssetGroup', 'Token'],
      ...['TxWitnessRequest', 'TxWitnessRequest', 'TxWitnessRequest', 'TxWitnessRequest', 'TxWitnessRequest'],
      ...['TxHostAck', 'TxHostAck'],
    ]);
    // Hardened numbers have 0x80000000 added, so 2147485500 is written as 1852'.
    const serialize = (path: number[]) =>
      `m/${path.map((n) => (n >= 0x80000000 ? `${n - 0x80000000}'` : n)).join('/')}`;
    // Keys that are used repeatedly are asked for once: `first` serves two inputs, `staking`
    // serves the delegation and the withdrawal, and `second` is also among the additional
    // requests. The path of the stake registration is absent, as that certificate asks for no
    // witness here.
    expect(
      messages.filter(({ name }) => name === 'TxWitnessRequest').map(({ fields }) => serialize(fields.path)),
    ).toEqual([first, second, staking, owner, byron]);
    expect(messages.find(({ name }) => name === 'PoolRelayParameters')!.fields).toMatchObject({
      ipv4_address: 'c0a80001',
      ipv6_address: '20010db8000000000000ff0000428329',
    });

    expect(verify(signed)).toEqual([true, true, true, true, true]);
    // Only the key under 44' gives a witness of type 0, and that one brings a chain code of 64
    // digits, or 32 bytes.
    expect(signed.witnesses.map(({ type, chainCode }) => [type, chainCode?.length])).toEqual([
      [1, undefined],
      [1, undefined],
      [1, undefined],
      [1, undefined],
      [0, 64],
    ]);
    expect(signed.auxiliaryDataSupplement).toMatchObject({ type: 1 });
  });

  // The inputs still have their paths, yet in this mode they add no witnesses: the single
  // signature is for the additional request. Auxiliary data given as a hash brings no supplement.
  test('signs for others only with the keys that are asked for', async () => {
    const { certificates: _, withdrawals: __, ...rest } = transaction;
    const signed = await succeed(
      host.connect.cardanoSignTransaction({
        ...rest,
        signingMode: MODE.MULTISIG_TRANSACTION,
        auxiliaryData: { hash: hash('08', 32) },
        additionalWitnessRequests: ["m/1854'/1815'/0'/0/0"],
      }),
    );
    expect(verify(signed)).toEqual([true]);
    expect(signed).not.toHaveProperty('auxiliaryDataSupplement');
  });

  const withRelay = (relay: object) => ({
    certificates: [{ type: 3, poolParameters: { ...pool, relays: [{ type: 0, port: 1, ...relay }] } }],
  });
  const withOwners = (owners: object[]) => ({
    certificates: [{ type: 3, poolParameters: { ...pool, owners } }],
  });
  // A row replaces whole fields of the valid transaction, so the error comes from that change. The
  // row with `metadata: undefined` shows that the key alone is enough for a refusal. Two owners by
  // path are as wrong as none, 256 does not fit in a byte, and a second `::` would leave the
  // number of zeros open.
  test.each([
    ['Metadata field has been replaced by auxiliaryData.', { metadata: undefined }],
    ['Auxiliary data can now only be sent as a hash.', { auxiliaryData: { blob: '' } }],
    ['Parameter "fee" has invalid value "1.5". Integer representation expected.', { fee: '1.5' }],
    ['Parameter "inputs" is empty.', { inputs: [] }],
    ['Not a valid path', { withdrawals: [{ path: "m/1852'/1815'/0'", amount: '1' }] }],
    ['Parameter "pool" is missing.', { certificates: [{ type: 2, path: staking }] }],
    ['Exactly one pool owner must be given as a path', withOwners([pool.owners[0]!, pool.owners[0]!])],
    ['Either stakingKeyHash or stakingKeyPath must be supplied', withOwners([{}])],
    ['Either ipv4Address or ipv6Address must be supplied', withRelay({})],
    [
      'Parameter "ipv4Address" has invalid value "192.168.0.256".',
      withRelay({ ipv4Address: '192.168.0.256' }),
    ],
    [
      'Parameter "ipv6Address" has invalid value "2001:db8::1::2".',
      withRelay({ ipv6Address: '2001:db8::1::2' }),
    ],
  ])('refuses with "%s"', (error, changes) => refuse({ ...transaction, ...changes }, error));
});

describe('with firmware 2.4.1', () => {
  start('2.4.1');

  test('sends all at once, and finds the signatures in what comes back in pieces', async () => {
    // At that time the key of a reward address was its payment key.
    const auxiliaryData = getVote({ path: staking });
    const signed = await succeed(host.connect.cardanoSignTransaction({ ...transaction, auxiliaryData }));
    const names = getSent().map(({ name }) => name);
    // The set folds repeated acknowledgements into one, so the number of chunks is free, while a
    // second `SignTx` would fail.
    expect([names[0], ...new Set(names.slice(1))]).toEqual(['SignTx', 'SignedTxChunkAck']);
    // Four keys sign here: two of the inputs, the staking key and the owner, as no additional one
    // is asked for.
    expect(verify(signed)).toEqual([true, true, true, true]);
    expect(signed.auxiliaryDataSupplement).toMatchObject({
      type: 1,
      catalystSignature: expect.stringMatching(/^[0-9a-f]{128}$/),
    });
  });

  // The first three rows are stopped by the table of features. The last two concern details of a
  // withdrawal and a token that the table doesn't cover, but they too are refused before anything
  // is sent.
  test.each([
    ['Feature ZeroTTL not supported by device firmware', { ttl: '0' }],
    ['Feature TokenMinting not supported by device firmware', { mint: token({ mintAmount: '1' }) }],
    ['Feature Multisig not supported by device firmware', { additionalWitnessRequests: [first] }],
    [
      'Withdrawal must contain a path for legacy firmware',
      { withdrawals: [{ scriptHash: hash('09'), amount: '1' }] },
    ],
    [
      'Tokens must contain an amount for legacy firmware',
      { outputs: [{ address: somebody, amount: '1', tokenBundle: token({}) }] },
    ],
  ])('refuses with "%s"', (error, changes) => refuse({ ...transaction, ...changes }, error));
});
