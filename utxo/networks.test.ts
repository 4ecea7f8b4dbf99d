/*
 * Checks which networks isNetworkType puts into each family, first across the whole exported
 * table, then with hand-made records and malformed values.
 */
import { expect, test } from 'vitest';
import { networks } from './index.ts';

const { isNetworkType } = networks;

test('every member of a family is recognised, and no other network is', () => {
  // Removes the function from the module's exports, so that what remains is networks only.
  const { isNetworkType: _, ...all } = networks;
  const members = (family: string) =>
    Object.entries(all)
      .filter(([, network]) => isNetworkType(family, network))
      .map(([name]) => name)
      .sort();
  expect(members('bitcoinCash')).toEqual(['bitcoincash', 'bitcoincashTest']);
  expect(members('dash')).toEqual(['dash', 'dashTest']);
  expect(members('decred')).toEqual(['decred', 'decredSim', 'decredTest']);
  expect(members('peercoin')).toEqual(['peercoin', 'peercoinTest']);
  expect(members('zcash')).toEqual(['komodo', 'zcash', 'zcashTest']);
  // An unknown family name has no members, even though a network of that name exists.
  expect(members('litecoin')).toEqual([]);
});

test('a coin with the versions of a member belongs to the family, whatever else its record says', () => {
  const { bip32, pubKeyHash, scriptHash } = networks.zcash;
  // The message prefix and the key version differ from the table's entry, and the branch ids are
  // absent; none of them is compared.
  const coin = { bip32, pubKeyHash, scriptHash, messagePrefix: 'Zcash', wif: 0 };
  expect(isNetworkType('zcash', coin)).toBe(true);
  expect(isNetworkType('zcash', { ...coin, pubKeyHash: 0x2089 })).toBe(false);
  // An absent prefix equals an empty one, but a filled one does not match.
  expect(isNetworkType('zcash', { ...coin, bech32: 'zs' })).toBe(false);
  expect(isNetworkType('zcash', { ...coin, forkId: 1 })).toBe(false);
});

test.each([undefined, null, {}, 'zcash', { bip32: null }])('%o is in no family', (network) => {
  expect(isNetworkType('zcash', network)).toBe(false);
});
