/*
 * Checks the network table together with the lookups built on it: rows by symbol, titles, and
 * account types by path. The table tests guard what those lookups rely on, namely that rows can be
 * told apart and that a symbol leads to one normal row.
 */
import { expect, test } from 'vitest';
import { COIN_NETWORKS, NETWORKS } from '../../tables/NETWORKS.ts';
import { getAccountTypeName, getAccountTypeUrl, getBip43Type } from '../account/accountType.ts';
import { getNetwork, isTestnet } from './getNetwork.ts';
import { getNetworkTitleId } from './getNetworkTitleId.ts';

test('a coin is found by its symbol as it is written, with the row of its normal accounts', () => {
  expect(getNetwork('btc')).toMatchObject({ name: 'Bitcoin', bip43Path: "m/84'/0'/i'" });
  // Unlike the title, the row is found only with the symbol's exact case.
  expect(getNetwork('BTC')).toBeNull();
  expect(getNetworkTitleId('BTC')).toBe('TR_NETWORK_BITCOIN');
  expect(getNetworkTitleId('toString')).toBe('TR_NETWORK_UNKNOWN');
  expect(['trop', 'eth', 'xyz'].map(isTestnet)).toEqual([true, false, false]);
});

test('each row leads to accounts of its own', () => {
  // Coins may share a path, so the symbol is part of what must be unique.
  const paths = NETWORKS.map(({ symbol, bip43Path }) => `${symbol} ${bip43Path}`);
  expect(new Set(paths).size).toBe(paths.length);
  // A symbol alone stands for the row of its normal accounts.
  expect(new Set(COIN_NETWORKS.map(({ symbol }) => symbol)).size).toBe(COIN_NETWORKS.length);
  // No symbol may have special account rows without a normal one.
  expect(new Set(NETWORKS.map(({ symbol }) => symbol)).size).toBe(COIN_NETWORKS.length);
  const replaceable = NETWORKS.filter(({ features }) => features?.includes('rbf')).map(
    ({ symbol }) => symbol,
  );
  // Sets, because a coin has a row for each of its account types.
  expect(new Set(replaceable)).toEqual(new Set(['btc', 'test', 'regtest']));
});

// The purpose counts only as the first step of the path: 84' in second place is unknown, and
// unknown types take the BIP44 name.
test.each([
  ["m/84'/0'/0'", 'bip84', 'TR_ACCOUNT_TYPE_BIP84_NAME'],
  ["m/86'/0'/0'", 'bip86', 'TR_ACCOUNT_TYPE_BIP86_NAME'],
  ["m/0'/84'/0'", 'unknown', 'TR_ACCOUNT_TYPE_BIP44_NAME'],
  [undefined, 'unknown', 'TR_ACCOUNT_TYPE_BIP44_NAME'],
])('accounts on %s are of type %s', (path, type, name) => {
  expect(getBip43Type(path)).toBe(type);
  expect(getAccountTypeName(path)).toBe(name);
  expect(getAccountTypeUrl(path)).toMatch(/^https:/);
});
