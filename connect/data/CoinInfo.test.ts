/*
 * Checks the coin records that are built from the real data file: how they are found, whether
 * their network values work with the utxo library, and how copies, key versions and capabilities
 * behave. The file is parsed once before all tests and the records live in the module, so the
 * tests share them. A test that parses again must therefore leave them as they were.
 */
import { readFileSync } from 'node:fs';
import { address, networks, Transaction } from '@orvel/utxo';
import { beforeAll, describe, expect, it } from 'vitest';
import * as CoinInfo from './CoinInfo.ts';

/**
 * The path starts from the folder of this test, so the working directory doesn't matter. The
 * parsed object is used again below for its length and as a source of a valid entry.
 */
const file = JSON.parse(readFileSync(`${import.meta.dirname}/../public/data/coins.json`, 'utf8'));

beforeAll(() => CoinInfo.parseCoinsJson(file));

const HARDENED = 0x80000000;
/**
 * An account path with all three parts hardened, the account being 0. The bit is added rather than
 * set with `|`, which would give a negative number in JavaScript: 44 becomes 2147483692.
 */
const path = (purpose: number, coinType: number) => [purpose + HARDENED, coinType + HARDENED, HARDENED];

/**
 * The part that all the raw transactions below have in common. It ends with the lock time, four
 * bytes or eight hex digits, which the segwit form cuts off so that its witness data can come
 * before it.
 */
const body = `01${'ab'.repeat(32)}0100000000ffffffff0110270000000000001976a914${'cd'.repeat(20)}88ac00000000`;

const RAW = {
  bitcoin: `02000000${body}`,
  segwit: `020000000001${body.slice(0, -8)}0202abcd01ef00000000`,
  // A special transaction of type 5 with its payload.
  dash: `03000500${body}0401020304`,
  // Sapling, with an expiry height and no shielded parts.
  zcash: `0400008085202f89${body}40420f00${'00'.repeat(8)}000000`,
};

/**
 * The network types that a coin is tested against. A row names the one that must match, or
 * undefined if none may.
 */
const FAMILIES = ['bitcoinCash', 'dash', 'decred', 'peercoin', 'zcash'];

describe('offered bitcoin-like coins', () => {
  // The columns are shortcut, label, coin type, network family, the key of the transaction format
  // in `RAW`, and addresses that must be understood.
  it.each<[string, string, number, string | undefined, keyof typeof RAW, string[]]>([
    [
      'btc',
      'Bitcoin',
      0,
      undefined,
      'segwit',
      ['1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa', 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4'],
    ],
    [
      'test',
      'Testnet',
      1,
      undefined,
      'segwit',
      ['mzBc4XEFSdzCDcTxAgf6EZXgsZWpztRhef', 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx'],
    ],
    [
      'regtest',
      'Regtest',
      1,
      undefined,
      'segwit',
      ['2MxKEf2su6FGAUfCEAHreGFQvEYrfYNHvL7', 'bcrt1qw508d6qejxtdg4y5r3zarvary0c5xw7kygt080'],
    ],
    [
      'ltc',
      'Litecoin',
      2,
      undefined,
      'segwit',
      [
        'LVg2kJoFNg45Nbpy53h7Fe1wKyeXVRhMH9',
        'MQMcJhpWHYVeQArcZR3sBgyPZxxRtnH441',
        'ltc1qg42tkwuuxefutzxezdkdel39gfstuap288mfea',
      ],
    ],
    [
      'bch',
      'Bitcoin Cash',
      145,
      'bitcoinCash',
      'bitcoin',
      ['bitcoincash:qq4v32mtagxac29my6gwj6fd4tmqg8rysu23dax807'],
    ],
    ['btg', 'Bitcoin Gold', 156, undefined, 'segwit', ['GW3JrQyHtoVfEFES3Y9JagiX3VSKQStLwj']],
    ['dash', 'Dash', 5, 'dash', 'dash', ['XoAAqv3oUYZ6xRjX3brfbf9PotrGanS6Th']],
    [
      'dgb',
      'DigiByte',
      20,
      undefined,
      'segwit',
      [
        'DG2rM2orU2JH5i4ACh3AKNpRTNESdv5xf8',
        'SiEgX2mSYJjVN9YGuC23uckE6BS1ZSHcGD',
        'dgb1q00002724tefpjkpn8mp233uyqwd8hnny55e0zg',
      ],
    ],
    [
      'doge',
      'Dogecoin',
      3,
      undefined,
      'bitcoin',
      ['DPpJVPpvPNP6i6tMj4rTycAGh8wReTqaSU', 'A7JjzK9k9x5b2MkkQzqt91WZsuu7wTu6iS'],
    ],
    ['nmc', 'Namecoin', 7, undefined, 'bitcoin', ['NCPPc7Pzb75CpRPJQPRRh6ouJTq7BCy1H4']],
    [
      'vtc',
      'Vertcoin',
      28,
      undefined,
      'segwit',
      [
        'VmoMjGf3zgZLy8sk3PMKd3xikZHXWvnYi7',
        '3PgeyhEJEnS5CeBu3iFcu3JHVKemeHx1AW',
        'vtc1qgxsy46a865z5awrevvcu9k9ll9h5yl4efgj78g',
      ],
    ],
    [
      'zec',
      'Zcash',
      133,
      'zcash',
      'zcash',
      ['t1U9yhDa5XEjgfnTgZoKddeSiEN1aoLkQxq', 't3Vz22vK5z2LcKEdg16Yv4FFneEL1zg9ojd'],
    ],
  ])('%s', (shortcut, label, slip44, family, format, addresses) => {
    const coin = CoinInfo.getBitcoinNetwork(shortcut)!;
    expect(coin).toMatchObject({ label, slip44 });
    // An upper-case label must lead to the same record, as names are compared without regard to
    // case.
    expect(CoinInfo.getCoinInfo(label.toUpperCase())).toEqual(coin);
    // The three coins of type 1 share their paths; the first in the file answers for them.
    expect(CoinInfo.getCoinInfo(path(44, slip44))?.name).toBe(slip44 === 1 ? 'Regtest' : coin.name);

    // The filter goes through all the families, so this also proves that the coin isn't taken for
    // a second one.
    expect(FAMILIES.filter((name) => networks.isNetworkType(name, coin.network))).toEqual(
      family ? [family] : [],
    );
    // Reading and writing must give back the same hex. A network of the wrong family could misread
    // or drop the extra fields of its format.
    expect(Transaction.fromHex(RAW[format], { network: coin.network }).toHex()).toBe(RAW[format]);
    // Each address goes to its output script and back, which only works if the version bytes or
    // the prefix in the coin's network are right in both directions.
    for (const text of addresses) {
      expect(address.fromOutputScript(address.toOutputScript(text, coin.network), coin.network)).toBe(text);
    }
  });

  it('have the address and key versions of the library where it knows them', () => {
    const known = {
      Bitcoin: 'bitcoin',
      Regtest: 'regtest',
      Testnet: 'testnet',
      Bcash: 'bitcoincash',
      'Bcash Testnet': 'bitcoincashTest',
      Bgold: 'bitcoingold',
      Litecoin: 'litecoin',
      'Litecoin Testnet': 'litecoinTest',
      Dash: 'dash',
      'Dash Testnet': 'dashTest',
      Zcash: 'zcash',
      'Zcash Testnet': 'zcashTest',
      Peercoin: 'peercoin',
      'Peercoin Testnet': 'peercoinTest',
      Komodo: 'komodo',
      Decred: 'decred',
      'Decred Testnet': 'decredTest',
    } as const;
    for (const [name, key] of Object.entries(known)) {
      // `wif` is taken out because the records hold a fixed 0 there, and `bech32` because either
      // side may lack it.
      const { messagePrefix, wif, bech32 = '', ...versions } = networks[key];
      const { network } = CoinInfo.getBitcoinNetwork(name)!;
      // The lookup returns a copy made through JSON, which has no `bech32` key where the value was
      // undefined. The empty string put first therefore stays, and two missing prefixes count as
      // equal.
      expect({ bech32: '', ...network }, name).toMatchObject({ bech32, ...versions });
      // The library's prefix has one more character in front, which the data file doesn't have.
      expect(messagePrefix.slice(1)).toBe(network.messagePrefix);
    }
  });
});

it.each([
  ['eth', 'Ethereum', 'ethereum', [44, 60], { chainId: 1 }],
  ['etc', 'Ethereum Classic', 'ethereum', [44, 61], { chainId: 61 }],
  ['trop', 'Ethereum Testnet Ropsten', 'ethereum', [44, 1], { chainId: 3 }],
  ['xrp', 'Ripple', 'misc', [44, 144], { minFee: 10, maxFee: 10000, defaultFees: { Normal: 12 } }],
  ['ada', 'Cardano', 'misc', [1852, 1815], { decimals: 6, defaultFees: { Normal: -1 } }],
  ['bnb', 'BNB', 'misc', [44, 714], {}],
  ['eos', 'EOS', 'misc', [44, 194], {}],
  ['xem', 'NEM', 'nem', [44, 43], {}],
  ['xlm', 'Stellar', 'misc', [44, 148], {}],
  ['xtz', 'Tezos', 'misc', [44, 1729], {}],
])('finds %s by shortcut, name and path', (shortcut, name, type, [purpose, coinType], fields) => {
  const coin = CoinInfo.getCoinInfo(shortcut)!;
  expect(coin).toMatchObject({ name, type, ...fields });
  expect(CoinInfo.getCoinInfo(name)).toEqual(coin);
  // Records of type `nem` are kept with the misc ones. The path is looked up in the coin's own
  // group, because `getCoinInfo` would answer coin type 1 with a bitcoin-like coin instead of
  // Ropsten.
  const find = type === 'ethereum' ? CoinInfo.getEthereumNetwork : CoinInfo.getMiscNetwork;
  expect(find(path(purpose!, coinType!))).toEqual(coin);
});

it('gives copies that their callers may change', () => {
  // Changes one result and looks the coin up again: the 0 shows that the stored record wasn't
  // touched.
  CoinInfo.getBitcoinNetwork('btc')!.network.pubKeyHash = 1;
  expect(CoinInfo.getBitcoinNetwork('btc')!.network.pubKeyHash).toBe(0);
});

it("fits a coin's key version to the purpose of the path", () => {
  const btc = CoinInfo.getBitcoinNetwork('btc')!;
  // The same `btc` object goes through all four calls, so the later results also show that it
  // isn't changed by the earlier ones.
  const fit = (purpose: number) => {
    const { segwit, network } = CoinInfo.fixCoinInfoNetwork(btc, path(purpose, 0));
    return [segwit, network.bip32.public];
  };
  expect(fit(84)).toEqual([true, 0x04b24746]);
  expect(fit(49)).toEqual([true, 0x049d7cb2]);
  // Purposes 44 and 86 both keep the coin's ordinary key version and have `segwit` switched off.
  expect(fit(44)).toEqual([false, 0x0488b21e]);
  expect(fit(86)).toEqual([false, 0x0488b21e]);
  expect(CoinInfo.getSegwitNetwork(CoinInfo.getBitcoinNetwork('doge')!)).toBeUndefined();
});

it('rounds block times to minutes, halves up', () => {
  // Blocks less than 30 seconds apart come out as 0, as for `dgb`. That is a real value, unlike
  // the -1 for unknown.
  expect(['ltc', 'dgb', 'btc'].map((name) => CoinInfo.getCoinInfo(name)?.blocktime)).toEqual([3, 0, 10]);
});

it('covers coins by the capabilities of a device', () => {
  const cover = (...names: string[]) =>
    CoinInfo.getCoinInfoByCapability(names).map(({ shortcut }) => shortcut);
  expect(cover('Capability_Bitcoin', 'Capability_Binance', 'Capability_Ripple')).toEqual([
    'BTC',
    'TEST',
    'BNB',
    'XRP',
    'tXRP',
  ]);
  // The repeated capability gives one coin, `U2F` matches no coin and is dropped, and a name
  // without an underscore gives nothing.
  expect(cover('Capability_Cardano', 'Capability_Cardano', 'Capability_U2F', 'Cardano')).toEqual(['ADA']);
  // Bitcoin and Testnet are in both groups but are counted once, so the length is that of the
  // whole list.
  expect(cover('Capability_Bitcoin', 'Capability_Bitcoin_like')).toHaveLength(file.bitcoin.length);
});

it('keeps one record of each coin when the data is read again', () => {
  const before = CoinInfo.getAllNetworks().length;
  // Every shortcut is known by now, so the second reading adds nothing.
  CoinInfo.parseCoinsJson(file);
  expect(CoinInfo.getAllNetworks()).toHaveLength(before);
});

it('names the coin and the field that are wrong', () => {
  // The second entry has its coin type as text instead of a number. The error is thrown before
  // anything is stored, so the shared records stay intact.
  const [btc] = file.bitcoin;
  expect(() => CoinInfo.parseCoinsJson({ bitcoin: [btc, { ...btc, slip44: '0' }] })).toThrow(
    'coin "BTC" in the list "bitcoin" has no valid "slip44"',
  );
});
