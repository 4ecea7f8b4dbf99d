/*
 * Checks that equivalent extended keys of an account lead to one label key, and that an address is
 * returned as it is.
 */
import { expect, test } from 'vitest';
import { getLabelKey } from './getLabelKey.ts';

const XPUB =
  'xpub6CatWdiZiodmUeTDp8LT5or8nmbKNcuyvz7WyksVFkKB4RHwCD3XyuvPEbvqAQY3rAPshWcMLoP2fMFMKHPJ4ZeZXYVUhLv1VMrjPC7PW6V';
const ZPUB =
  'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs';

// The same ZPUB gives another prefix for Litecoin, because the symbol overrides the version found
// in the table.
test.each([
  ['btc', ZPUB, XPUB],
  ['btc', XPUB, XPUB],
  ['ltc', ZPUB, expect.stringMatching(/^Ltub/)],
  ['eth', '0x73d0385F4d8E00C5e6504C6030F47BF6212736A8', '0x73d0385F4d8E00C5e6504C6030F47BF6212736A8'],
] as const)('the labels of the %s account %s belong to %s', (symbol, descriptor, key) => {
  expect(getLabelKey({ symbol, descriptor })).toEqual(key);
});
