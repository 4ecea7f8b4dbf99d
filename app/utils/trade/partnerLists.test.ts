/*
 * Tells a list that is merely empty, which still makes an info record, from an answer that is
 * missing or refused, which gives undefined.
 */
import { expect, test } from 'vitest';
import { getBuyInfo, getExchangeInfo, getSellInfo } from './partnerLists.ts';

test.each([
  ['purchases without providers', getBuyInfo({ country: 'CZ' }), true],
  ['sales without providers', getSellInfo({ providers: [] }), true],
  ['exchanges without providers', getExchangeInfo([], [{ ticker: 'BTC' }]), true],
  ['no answer', getBuyInfo(), false],
  ['a refusal', getSellInfo({ error: 'Busy' }), false],
  ['no list of coins', getExchangeInfo([], undefined), false],
])('whether %s make a list', (_, info, isList) => expect(!!info).toBe(isList));
