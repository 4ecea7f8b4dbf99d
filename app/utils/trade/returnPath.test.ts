/*
 * Checks that a trade's way back survives being written to a path and read again, and that paths
 * which name no usable target are refused.
 */
import { expect, test } from 'vitest';
import { readReturnPath, type TradeReturn, writeReturnPath } from './returnPath.ts';

const owner = '1a2b3c4d';
const account = { symbol: 'btc', accountType: 'segwit', accountIndex: 1 } as const;
const fiat = { country: 'CZ', fiatCurrency: 'EUR' };
const request = { ...fiat, amountInCrypto: false, cryptoCurrency: 'BTC', fiatStringAmount: '500' };
/**
 * `fee` is empty because the path doesn't carry it, and the reader fills in an empty string.
 */
const composed = { fee: '', feePerByte: '12', feeLimit: '300' };

test.each<[string, TradeReturn]>([
  ['detail/btc/segwit/1-1a2b3c4d/abc', { kind: 'detail', account, owner, paymentId: 'abc' }],
  ['detail/btc/segwit/1-1a2b3c4d/a%2Fb%3F', { kind: 'detail', account, owner, paymentId: 'a/b?' }],
  [
    'offers/btc/segwit/1-1a2b3c4d/qc/CZ/EUR/0.01/BTC',
    {
      kind: 'offers',
      account,
      owner,
      request: { ...fiat, wantCrypto: true, receiveCurrency: 'BTC', cryptoStringAmount: '0.01' },
    },
  ],
  [
    'sell-offers/btc/segwit/1-1a2b3c4d/qf/CZ/EUR/500/BTC/normal/12/300',
    { kind: 'sell-offers', account, owner, request, fee: { owner, selectedFee: 'normal', composed } },
  ],
  [
    'sell-offers/btc/segwit/1-1a2b3c4d/qf/CZ/EUR/500/BTC/custom/12/300',
    { kind: 'sell-offers', account, owner, request, fee: { owner, selectedFee: 'custom', composed } },
  ],
])('%s is written and read back', (path, target) => {
  expect(writeReturnPath(target)).toBe(`/coinmarket-redirect/${path}`);
  // The reader takes the path without its prefix, and drops the query that a provider may add.
  expect(readReturnPath(`${path}?status=ok`)).toEqual(target);
});

test('a way back that names no fee leads to the normal one', () =>
  expect(readReturnPath('sell-offers/btc/segwit/1-1a2b3c4d/qf/CZ/EUR/500/BTC')).toMatchObject({
    fee: { selectedFee: 'normal', composed: { feePerByte: '' } },
  }));

// The first has enough parts for a request but an unknown kind, the second an unknown coin, the
// third no currency or coin after its mode.
test.each(['other/btc/normal/0/a/b/c/d/e', 'detail/nocoin/normal/0/a', 'offers/btc/normal/0/qf'])(
  '%s leads nowhere',
  (path) => expect(readReturnPath(path)).toBeUndefined(),
);
