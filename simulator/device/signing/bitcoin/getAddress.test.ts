/*
 * Checks address derivation from the test words in two ways: against published addresses for
 * several script types, and against bitcore-lib, which derives from the same seed on its own.
 */
import { mnemonicToSeedSync } from '@scure/bip39';
import bitcore from 'bitcore-lib';
import { describe, expect, it } from 'vitest';
import { path, testDevice, words } from '../testDevice.ts';

const seed = Buffer.from(mnemonicToSeedSync(words)).toString('hex');

describe('GetAddress', () => {
  // The first two rows share path and coin and differ in the passphrase, which has to lead to
  // another wallet and so to another address.
  it.each([
    ["m/44'/1'/0'/0/0", 'Testnet', 'SPENDADDRESS', '', 'mkpZhYtJu2r87Js3pDiWJDmPte2NRZ8bJV'],
    ["m/44'/1'/0'/0/0", 'Testnet', 'SPENDADDRESS', 'a', 'n3cF7wmnQAzLES5T2ue3Jv7JJimYdiGu8b'],
    ["m/84'/0'/0'/0/0", 'Bitcoin', 'SPENDWITNESS', '', 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu'],
    ["m/84'/0'/0'/1/0", 'Bitcoin', 'SPENDWITNESS', '', 'bc1q8c6fshw2dlwun7ekn9qwf37cu2rn755upcp6el'],
    [
      "m/86'/0'/0'/0/0",
      'Bitcoin',
      'SPENDTAPROOT',
      '',
      'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr',
    ],
  ])(
    'derives the published address of %s on %s',
    async (text, coin_name, script_type, passphrase, address) => {
      const { call } = testDevice({ passphrase });
      expect(await call('GetAddress', { address_n: path(text), coin_name, script_type })).toEqual({
        address,
      });
    },
  );

  // Neither an account of 3 nor an index of 7 is a default, so a path step that is dropped or
  // swapped would show.
  it.each([
    ["m/44'/0'/3'/1/7", 'SPENDADDRESS', 'pubkeyhash'],
    ["m/49'/0'/3'/1/7", 'SPENDP2SHWITNESS', 'scripthash'],
  ])('agrees with another library on %s', async (text, script_type, type) => {
    const { publicKey } = bitcore.HDPrivateKey.fromSeed(seed).deriveChild(text);
    const expected = new bitcore.Address(publicKey, 'livenet', type).toString();
    const { call } = testDevice();
    // The request names no coin, yet the expected address is one of the main Bitcoin network, so
    // this also fixes the default coin.
    expect(await call('GetAddress', { address_n: path(text), script_type })).toEqual({ address: expected });
  });
});
