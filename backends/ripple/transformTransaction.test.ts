/*
 * Checks how a ledger transaction reads from the account 'rOwn'. Each case replaces some fields of
 * one plain payment and names the expected type, amount and total. The id, the height and the
 * targets are checked for all of them.
 */
import { expect, test } from 'vitest';
import { type LedgerTransaction, transformTransaction } from './transformTransaction.ts';

/**
 * Without `meta`, `Amount` counts as delivered, so the total is 1000000 + 12 = 1000012.
 */
const payment: LedgerTransaction = {
  TransactionType: 'Payment',
  hash: 'HASH',
  date: 700_000_000,
  ledger_index: 5,
  Account: 'rOwn',
  Destination: 'rThem',
  Amount: '1000000',
  Fee: '12',
};
/**
 * Not drops, so it can't be added to the fee: both the amount and the total are '0'.
 */
const euros = { currency: 'EUR', issuer: 'rBank', value: '5' };

test.each<[string, Partial<LedgerTransaction>, [type: string, amount: string, totalSpent: string]]>([
  ['a payment', {}, ['sent', '1000000', '1000012']],
  ['a payment received', { Account: 'rThem', Destination: 'rOwn' }, ['recv', '1000000', '1000012']],
  [
    'a partial payment',
    { Flags: 0x20000, meta: { TransactionResult: 'tesSUCCESS', delivered_amount: '7' } },
    ['sent', '7', '19'],
  ],
  ['a partial payment that nobody has confirmed', { Flags: 0x20000 }, ['sent', '0', '12']],
  [
    'a failed payment',
    { meta: { TransactionResult: 'tecPATH_DRY', delivered_amount: '1000000' } },
    ['sent', '0', '12'],
  ],
  ['a payment in euros', { Amount: euros }, ['sent', '0', '0']],
  ['an offer', { TransactionType: 'OfferCreate' }, ['unknown', '0', '0']],
])('%s', (_, fields, [type, amount, totalSpent]) => {
  const result = transformTransaction('rOwn', { ...payment, ...fields });
  expect(result).toMatchObject({ type, amount, totalSpent, txid: 'HASH', blockHeight: 5 });
  expect(result.targets.map((target) => target.amount)).toEqual(type === 'unknown' ? [] : [amount]);
});
