/*
 * Checks how `repairTrade` restores a trade's id from its key, and its payment time from its date.
 */
import { expect, test } from 'vitest';
import type { CoinmarketTrade, TradeType } from '../state/wallet/CoinmarketState.ts';
import { createAccount } from '../testing/records.ts';
import { repairTrade } from './repairRecords.ts';

// Each row gives the type, the stored data and the repaired data. The overlong order id of the
// sell is dropped, so the one made from the key shows through, while the spend's own sound id wins
// over the key.
test.each<[TradeType, CoinmarketTrade['data'], CoinmarketTrade['data']]>([
  ['exchange', { orderId: 'half \ud83d' }, { orderId: 'half ' }],
  ['sell', { orderId: 'x'.repeat(2000), paymentId: 'p' }, { orderId: 'half ', paymentId: 'p' }],
  ['buy', {}, { paymentId: 'half ' }],
  ['spend', { paymentId: 'v' }, { paymentId: 'v' }],
])('a stored %s keeps its key, and an id that fits into an address', (tradeType, data, repaired) => {
  const { descriptor, symbol, accountType } = createAccount();
  const account = { descriptor, symbol, accountType, accountIndex: 0 };
  const trade = { tradeType, key: 'half \ud83d', date: '', data, account };
  // `toEqual` ignores the undefined `sentAt` that a trade without a `txid` gets.
  expect(repairTrade(trade)).toEqual({ ...trade, data: repaired });
});

test('a payment without a time is as old as the last save of its trade', () => {
  const account = { ...createAccount(), accountIndex: 0 };
  const trade = {
    tradeType: 'spend' as const,
    key: 'v',
    date: '2022-01-02T00:00:00.000Z',
    data: {},
    account,
  };
  // Months count from 0 here, so this is 2 January.
  expect(repairTrade({ ...trade, txid: 't' }).sentAt).toBe(Date.UTC(2022, 0, 2));
  expect(repairTrade({ ...trade, txid: 't', sentAt: 7 }).sentAt).toBe(7);
  expect(repairTrade(trade).sentAt).toBeUndefined();
});
