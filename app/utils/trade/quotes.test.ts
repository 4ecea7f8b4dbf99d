/*
 * Checks what is made of the partner's quotes: the limits to show for an amount, whether an offer
 * can be taken, and how quotes are cleaned and grouped. The cases vary one purchase of 20 EUR and
 * one exchange of 1 BTC. A failed quote carries an error and no amount to receive.
 */
import { expect, test } from 'vitest';
import { getExchangeInfo } from './partnerLists.ts';
import { getAmountLimits, isQuoteInvalid, processFiatQuotes, splitExchangeQuotes } from './quotes.ts';

const buy = { wantCrypto: false, fiatCurrency: 'EUR', fiatStringAmount: '20', receiveCurrency: 'BTC' };
const offer = { ...buy, quoteId: 'q', receiveStringAmount: '0.001' };
const failed = { ...buy, error: 'Out of range' };
const exchange = { send: 'BTC', receive: 'ETH', sendStringAmount: '1', dex: 'enable' } as const;
const swap = { ...exchange, receiveStringAmount: '20' };

// Each case adds a second list with a good offer, which doesn't hide the limits found in the
// first. Between the two ranges, 20 is too little for one provider and too much for the other, so
// no single limit would help.
test.each([
  ['the lowest minimum', [50, 30, 80].map((minFiat) => ({ ...failed, minFiat })), { min: 30 }],
  ['the highest maximum', [5, 10].map((maxFiat) => ({ ...failed, maxFiat })), { max: 10 }],
  [
    'none between two ranges',
    [
      { ...failed, minFiat: 50 },
      { ...failed, maxFiat: 10 },
    ],
    undefined,
  ],
  ['none when one provider takes it', [{ ...failed, minFiat: 50 }, offer], undefined],
  ['none without quotes', [], undefined],
])('limits of a purchase: %s', (_, quotes, limits) =>
  expect(getAmountLimits('buy', buy, [quotes, [offer]])).toEqual(
    limits && { currency: 'EUR', isFiat: true, ...limits },
  ),
);

test('an exchange keeps both limits, and "NONE" is none', () => {
  // The request is for 1 BTC, under one minimum and over the other maximum. Neither 'NONE' nor a
  // minimum of 0 may show up as a limit.
  const quotes = [
    { ...swap, min: 2, max: 'NONE' as const },
    { ...swap, min: 0, max: 0.5 },
  ];
  expect(getAmountLimits('exchange', exchange, [quotes])).toEqual({ currency: 'BTC', min: 2, max: 0.5 });
});

test.each([{ receiveCurrency: 'LTC' }, { receiveStringAmount: 'much' }, { fiatStringAmount: undefined }])(
  'an offer with %o cannot be taken',
  (change) => expect(isQuoteInvalid('buy', buy, { ...offer, ...change })).toBe(true),
);

test('an offer that needs a login first may lack an amount', () => {
  // The request doubles as the quote, so the amount that a provider would work out is absent: the
  // fiat of the sale, and the coins of the purchase.
  const sale = { amountInCrypto: true, fiatCurrency: 'EUR', cryptoCurrency: 'BTC', cryptoStringAmount: '1' };
  expect(isQuoteInvalid('sell', sale, sale)).toBe(false);
  expect(isQuoteInvalid('buy', buy, buy)).toBe(false);
});

test('fiat quotes get new ids, and failed ones in another currency are dropped', () => {
  const tags = ['alternativeCurrency'];
  const lists = processFiatQuotes([
    { ...failed, orderId: 'x' },
    { ...offer, tags },
    { ...failed, tags },
  ]);
  // The tag alone doesn't drop a quote: the offer has it too and stays. Failed quotes come first,
  // offers second.
  expect(lists).toMatchObject([[failed], [offer]]);
  // Two quotes with two ids each, and the old 'x', make five only if 'x' was replaced and no id is
  // shared.
  expect(new Set(['x', ...lists.flat().flatMap(({ orderId, paymentId }) => [orderId, paymentId])]).size).toBe(
    5,
  );
});

test('a kind of exchange without a valid quote shows only when no kind has one', () => {
  const info = getExchangeInfo([{ name: 'fixed', isFixedRate: true }], [{}]);
  // With 1 BTC asked, a minimum of 2 makes the first quote as unusable as the one with an error.
  const [low, broken] = [
    { ...swap, exchange: 'fixed', min: 2 },
    { ...swap, exchange: 'fixed', error: 'No' },
  ];
  expect(splitExchangeQuotes(exchange, [broken, low, swap], info)).toEqual([[], [swap], []]);
  // Without the good swap both are shown, and the one that only misses its minimum moves ahead of
  // the error.
  expect(splitExchangeQuotes(exchange, [broken, low], info)).toEqual([[low, broken], [], []]);
});
