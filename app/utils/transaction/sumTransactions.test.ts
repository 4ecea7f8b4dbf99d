import { expect, test } from 'vitest';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { createTransaction } from '../../testing/records.ts';
import { sumTransactions } from './sumTransactions.ts';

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
])('%s', (_, fields, amount, fiat) => {
  const transactions = fields.map((field) => createTransaction({ fee: '0.01', ...field }));
  expect(sumTransactions(transactions, 'usd')).toEqual({ amount, fiat });
});
