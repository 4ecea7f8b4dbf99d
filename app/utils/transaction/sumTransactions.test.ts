/*
 * Checks the change in balance and its worth in dollars for small sets of transactions. A row
 * holds its name, the fields that matter, the expected amount and the expected worth, which is
 * `undefined` where it can't be told.
 */
import { expect, test } from 'vitest';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { createTransaction } from '../../testing/records.ts';
import { sumTransactions } from './sumTransactions.ts';

/**
 * Two fields are enough, as the sum only looks at whether there are tokens.
 */
const usdt = { symbol: 'USDT', amount: '275.5' } as WalletTransaction['tokens'][number];

// In the first row, 1 at 100 is worth 100, and 0.3 with its fee of 0.01 at 200 costs 62, which
// leaves 0.69 and 38.
test.each<[string, Partial<WalletTransaction>[], string, string | undefined]>([
  [
    'each at its own rate',
    [
      { type: 'recv', amount: '1', rates: { usd: 100 } },
      { type: 'sent', amount: '0.3', rates: { usd: 200 } },
    ],
    '0.69',
    '38',
  ],
  [
    'a payment to oneself costs its fee once',
    [{ type: 'self', amount: '0.01', rates: { usd: 100 } }],
    '-0.01',
    '-1',
  ],
  [
    'a failure costs its fee, and no rate is no worth of zero',
    [{ type: 'failed' }, { type: 'unknown' }],
    '-0.01',
    undefined,
  ],
  [
    'without one of the rates, the sum would be a part',
    [
      { type: 'recv', amount: '1', rates: { usd: 100 } },
      { type: 'recv', amount: '2' },
    ],
    '3',
    undefined,
  ],
  [
    'the worth of tokens is not known, nor then that of the day',
    [
      { type: 'recv', amount: '0', rates: { usd: 100 }, tokens: [usdt] },
      { type: 'recv', amount: '1', rates: { usd: 100 } },
    ],
    '1',
    undefined,
  ],
  ['a failure moves no tokens', [{ type: 'failed', rates: { usd: 100 }, tokens: [usdt] }], '-0.01', '-1'],
])('%s', (_, fields, amount, fiat) => {
  // The fee is set on received ones too, where it must not be subtracted.
  const transactions = fields.map((field) => createTransaction({ fee: '0.01', ...field }));
  expect(sumTransactions(transactions, 'usd')).toEqual({ amount, fiat });
});
