import { expect, test } from 'vitest';
import { COIN_NETWORKS } from '../../tables/NETWORKS.ts';
import { toChecksumAddress } from './ethereumAddress.ts';
import { hasValidDecimals, isHexString, isIntegerString } from './numbers.ts';
import { type AddressType, getAddressType, validateAddress } from './validateAddress.ts';

const ADDRESSES: [symbol: string, address: string, type: AddressType | undefined][] = [
  ['btc', '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', 'p2pkh'],
  ['btc', '3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy', 'p2sh'],
  ['btc', 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4', 'p2wpkh'],
  ['btc', 'BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4', 'p2wpkh'],
  ['btc', 'bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqzk5jj0', 'p2tr'],
  ['btc', 'bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqh2y7hd', undefined],
  ['btc', '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN3', undefined],
  ['btc', 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx', undefined],
  ['btc', 'bc1zw508d6qejxtdg4y5r3zarvaryvaxxpcs', undefined],
  ['btc', '', undefined],
  ['test', 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx', 'p2wpkh'],
  ['test', 'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn', 'p2pkh'],
  ['test', 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4', undefined],
  ['regtest', 'bcrt1qw508d6qejxtdg4y5r3zarvary0c5xw7kygt080', 'p2wpkh'],
  ['regtest', 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx', undefined],
  ['ltc', 'LM2WMpR1Rp6j3Sa59cMXMs1SPzj9eXpGc1', 'p2pkh'],
  ['ltc', 'MTf4tP1TCNBn8dNkyxeBVoPrFCcVzxJvvh', 'p2sh'],
  ['ltc', 'ltc1qw508d6qejxtdg4y5r3zarvary0c5xw7kgmn4n9', 'p2wpkh'],
  ['ltc', '3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy', undefined],
  ['bch', 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a', 'p2pkh'],
  ['bch', 'qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a', 'p2pkh'],
  ['bch', 'bitcoincash:ppm2qsznhks23z7629mms6s4cwef74vcwvn0h829pq', 'p2sh'],
  ['bch', '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu', undefined],
  ['btg', 'GW3JrQyHtoVfEFES3Y9JagiX3VSKQStLwj', 'p2pkh'],
  ['dash', 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5', 'p2pkh'],
  ['dgb', 'DG2rM2orU2JH5i4ACh3AKNpRTNESdv5xf8', 'p2pkh'],
  ['doge', 'DPpJVPpvPNP6i6tMj4rTycAGh8wReTqaSU', 'p2pkh'],
  ['doge', 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5', undefined],
  ['nmc', 'NCPPc7Pzb75CpRPJQPRRh6ouJTq7BCy1H4', 'p2pkh'],
  ['vtc', 'VmoMjGf3zgZLy8sk3PMKd3xikZHXWvnYi7', 'p2pkh'],
  ['zec', 't1U9yhDa5XEjgfnTgZoKddeSiEN1aoLkQxq', 'p2pkh'],
  ['zec', '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', undefined],
  ['eth', '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed', 'address'],
  ['eth', '0x5aaeb6053f3e94c9b9a09f33669435e7ef1beaed', 'address'],
  ['eth', '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAeD', undefined],
  ['eth', '5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed', undefined],
  ['eth', '0X5aaeb6053f3e94c9b9a09f33669435e7ef1beaed', undefined],
  ['etc', '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359', 'address'],
  ['trop', '0xD1220A0cf47c7B9Be7A2E6BA89F429762e7b9aDb', 'address'],
  ['xrp', 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', 'address'],
  ['xrp', 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTi', undefined],
  ['txrp', 'rrrrrrrrrrrrrrrrrrrrrhoLvTp', 'address'],
  ['xyz', '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', undefined],
];

test.each(ADDRESSES)('%s %s is %s', (symbol, address, type) => {
  expect(getAddressType(address, symbol)).toBe(type);
  expect(validateAddress(address, symbol)).toBe(type !== undefined);
});

test('the letters of an address carry its checksum', () => {
  const address = '0xdbF03B407c01E7cD3CBea99509d93f8DDDC8C6FB';
  expect(toChecksumAddress(address.toLowerCase())).toBe(address);
});

test.each([
  ['0.12', 2, true],
  ['0.123', 2, false],
  ['01', 8, false],
  ['', 8, false],
  ['5.', 0, true],
  ['5.1', 0, false],
  ['0.', 8, true],
  ['-1', 8, false],
  ['1e3', 8, false],
  ['1\n', 8, false],
  ['123456789.123456789012345678', 18, true],
])('%j has at most %i decimals: %s', (value, decimals, expected) => {
  expect(hasValidDecimals(value, decimals)).toBe(expected);
});

test('whole numbers and bytes', () => {
  expect(['0', '10', '007', '-1', '1.0', ''].map(isIntegerString)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
  expect(['0xabc', '0x', 'abc', 'ABcd'].map((text) => isHexString(text, '0x'))).toEqual([
    true,
    false,
    false,
    true,
  ]);
});

test('every coin that is offered has addresses', () => {
  const known = new Set(ADDRESSES.filter(([, , type]) => type).map(([symbol]) => symbol));
  expect(COIN_NETWORKS.map(({ symbol }) => symbol).filter((symbol) => !known.has(symbol))).toEqual([]);
});
