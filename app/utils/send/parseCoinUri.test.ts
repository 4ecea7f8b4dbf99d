/*
 * Checks which links parseCoinUri reads and which amounts it hands on.
 */
import { expect, test } from 'vitest';
import { parseCoinUri } from './parseCoinUri.ts';

test.each([
  ['bitcoin:1Abc?amount=0.5', '0.5'],
  ['bitcoin://1Abc?label=Rent&amount=0.5', '0.5'],
  ['BITCOIN:1Abc?amount=.5BTC', '0.5'],
  ['bitcoin:1Abc?amount=0.00000001', '0.00000001'],
  ['bitcoin:1Abc?amount=1e-8', '0.00000001'],
  ['bitcoin:1Abc?amount=20999999.123456789012', '20999999.123456789012'],
  ['bitcoin:1Abc?amount=0', undefined],
  ['bitcoin:1Abc?amount=-1', undefined],
  ['bitcoin:1Abc?amount=all', undefined],
  ['bitcoin:1Abc?amount=12,5', undefined],
  ['bitcoin:1Abc?amount=1e9999999', undefined],
  ['bitcoin:1Abc?amount=1e99999999999', undefined],
  ['bitcoin:1Abc', undefined],
])('%s asks for %s', (uri, amount) => {
  // An amount that can't be used leaves the rest of the link intact. The scheme is in small
  // letters even for BITCOIN, as URL lowers it.
  expect(parseCoinUri(uri)).toEqual({ scheme: 'bitcoin', address: '1Abc', amount });
});

// The first has no address, the others have no scheme, so URL finds nothing to parse.
test.each(['bitcoin:?amount=1', '1Abc', ''])('"%s" is ignored', (uri) => {
  expect(parseCoinUri(uri)).toBeUndefined();
});
