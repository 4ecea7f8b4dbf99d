/*
 * Checks account paths, their labels and address validity against the real coin list, which is
 * read from disk and parsed once before the tests run. The first table takes a path from
 * `getAccountAddressN` and feeds it straight to `getAccountLabel`, so both must agree on which
 * element holds the account.
 */
import { readFileSync } from 'node:fs';
import { beforeAll, expect, it } from 'vitest';
import * as CoinInfo from '../data/CoinInfo.ts';
import { getAccountAddressN, getAccountLabel, getPublicKeyLabel } from './accountUtils.ts';
import { isValidAddress } from './addressUtils.ts';
import { getHDPath, getSerializedPath } from './pathUtils.ts';

beforeAll(() =>
  CoinInfo.parseCoinsJson(
    JSON.parse(readFileSync(`${import.meta.dirname}/../public/data/coins.json`, 'utf8')),
  ),
);

// Index 2 reads as account #3, since labels count from 1. For eth the index lands in the last
// element, for xrp in the third. A label with no kind still keeps the space before its span, as
// for purpose 84.
it.each([
  ['btc', { purpose: 84 }, "m/84'/0'/2'", ' <span>account #3</span>'],
  ['btc', { purpose: 49 }, "m/49'/0'/2'", 'segwit <span>account #3</span>'],
  ['btc', { purpose: 48 }, "m/48'/0'/2'", 'multisig <span>account #3</span>'],
  ['btc', undefined, "m/44'/0'/2'", 'legacy <span>account #3</span>'],
  ['doge', undefined, "m/44'/3'/2'", ' <span>account #3</span>'],
  ['eth', undefined, "m/44'/60'/0'/0/2", 'account #3'],
  ['xrp', undefined, "m/44'/144'/2'/0/0", 'account #3'],
  ['txrp', undefined, "m/44'/144'/2'/0/0", 'account #3'],
])('numbers the accounts of %s %o', (name, options, path, label) => {
  const coin = CoinInfo.getCoinInfo(name)!;
  const address_n = getAccountAddressN(coin, 2, options);
  expect(getSerializedPath(address_n)).toBe(path);
  expect(getAccountLabel(address_n, coin)).toBe(label);
});

// Rows without a coin take their name from the path. The Copay row reads its kind from the second
// element and its account from the fourth, and `m/44'` is too short to name an account.
it.each([
  ["m/44'/0'/0'", 'btc', 'Export public key of Bitcoin legacy <span>account #1</span>'],
  ["m/84'/0'/1'", 'btc', 'Export public key of Bitcoin native segwit <span>account #2</span>'],
  ["m/44'/145'/0'", 'bch', 'Export public key of Bitcoin Cash <span>account #1</span>'],
  ["m/44'/61'/0'", undefined, 'Export public key of Ethereum Classic <span>account #1</span>'],
  ["m/44'/9999'/0'", undefined, 'Export public key of Unknown coin <span>account #1</span>'],
  ["m/45342'/48'/0'/2'", 'btc', 'Export Copay ID of multisig <span>account #3</span>'],
  ["m/44'", 'btc', 'Export public key'],
])('labels the key at %s', (path, name, label) => {
  expect(getPublicKeyLabel(getHDPath(path), name ? CoinInfo.getBitcoinNetwork(name) : undefined)).toBe(label);
});

it('tells the addresses that a coin can pay', () => {
  const isValid = (address: string, coin: string) =>
    isValidAddress(address, CoinInfo.getBitcoinNetwork(coin)!);
  // The prefix `bc` belongs to Bitcoin's main network, so the same address fails for the other
  // coins.
  const segwit = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
  expect([isValid(segwit, 'btc'), isValid(segwit, 'ltc'), isValid(segwit, 'doge')]).toEqual([
    true,
    false,
    false,
  ]);
  const legacy = '1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa';
  expect([isValid(legacy, 'btc'), isValid(legacy, 'ltc')]).toEqual([true, false]);
  // The changed letter is still a Base58 character, so it is the checksum that rejects the
  // address.
  expect([isValid(legacy.replace('f', 'g'), 'btc'), isValid('', 'btc')]).toEqual([false, false]);
});
