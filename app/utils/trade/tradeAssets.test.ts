/*
 * Checks which coins and tokens an account is offered, which network a ticker belongs to, and
 * whether a request concerns a given account.
 */
import type { TokenInfo } from '@orvel/connect';
import { expect, test } from 'vitest';
import { createAccount } from '../../testing/records.ts';
import { getExchangeInfo } from './partnerLists.ts';
import { getAssetSymbol, getBuyCryptoOptions, getSellCryptoOptions, isRequestOf } from './tradeAssets.ts';

const coins = [{ ticker: 'BTC' }, { ticker: 'USDT20', token: 'ETH' }];
const info = getExchangeInfo([{ name: 'p', sellTickers: ['BTC', 'USDT20'] }], coins)!;
/**
 * Two symbols differ only in case and so share a ticker, while the middle one poses as a coin that
 * has a ticker of its own.
 */
const tokens = [
  ['USDT', '0xaaaaaaaa'],
  ['BTC', '0xbbbbbbbb'],
  ['usdt', '0xcccccccc'],
].map(([symbol, address]) => ({ symbol, address }) as TokenInfo);

test('tokens are offered on Ethereum alone', () => {
  expect(getBuyCryptoOptions('eth').map(({ value }) => value)).toEqual([
    'ETH',
    'USDT20',
    'USDC',
    'DAI',
    'GUSD',
  ]);
  expect(getBuyCryptoOptions('etc')).toHaveLength(1);
  // The account holds the same tokens, yet only its coin is left.
  expect(getSellCryptoOptions(createAccount({ symbol: 'etc', tokens }), info, coins)).toHaveLength(1);
});

test("tokens of one symbol are told apart, and one that bears a coin's ticker isn't offered", () => {
  // `toMatchObject` also compares the length of a list, so the missing `BTC` token is proved too.
  expect(getSellCryptoOptions(createAccount({ symbol: 'eth', tokens }), info, coins)).toMatchObject([
    { ticker: 'ETH' },
    { ticker: 'USDT20', contract: '0xaaaaaaaa', label: 'USDT20 (0xaaaaaa…)' },
    { ticker: 'USDT20', contract: '0xcccccccc', label: 'USDT20 (0xcccccc…)' },
  ]);
});

// A coin's ticker isn't enough: ETC on the chain BSC belongs to no network here.
test.each([
  ['ETC', undefined, 'etc'],
  ['ETH', 'ETH', 'eth'],
  ['USDT20', 'ETH', 'eth'],
  ['XMR', undefined, 'xmr'],
  ['ETC', 'BSC', undefined],
])('%s on the chain %s lives on %s', (ticker, token, symbol) =>
  expect(getAssetSymbol(ticker, [{ ticker, token }])).toBe(symbol),
);

// For the swap it is the coin sent that counts, and lower case matches as well.
test.each([
  { wantCrypto: false, fiatCurrency: 'EUR', receiveCurrency: 'USDT20' },
  // As a partner may write it in the trade that a request is made from.
  { wantCrypto: false, fiatCurrency: 'EUR', receiveCurrency: 'usdt20' },
  { send: 'eth', receive: 'btc', sendStringAmount: '1', dex: 'enable' } as const,
])("%j is a request of the coin's own accounts alone", (request) => {
  expect(isRequestOf(createAccount({ symbol: 'eth' }), request)).toBe(true);
  expect(isRequestOf(createAccount(), request)).toBe(false);
});
