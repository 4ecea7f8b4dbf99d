/*
 * Checks reviewPayments with one stored payment, which the server's list holds as failed or
 * doesn't hold at all.
 */
import type { AccountTransaction } from '@orvel/connect';
import { expect, test } from 'vitest';
import { createTransaction } from '../../testing/records.ts';
import { isExpired } from './isExpired.ts';
import { reviewPayments } from './reviewPayments.ts';

const tx = createTransaction({ type: 'sent', blockHeight: undefined }) as AccountTransaction;

test('an XRP payment that a ledger holds as failed is lost', () => {
  const payment = { tx, hex: '', sentAt: Date.now() };
  const { known, lost } = reviewPayments([payment], [{ ...tx, blockHeight: 5, isFailed: true }]);
  expect([known, lost]).toEqual([[], [{ payment }]]);
});

test('a clock that is set back keeps no money for longer', () => {
  // The payment lies a day ahead, so its sentAt is pulled back to now.
  const [payment] = reviewPayments([{ tx, hex: '', sentAt: Date.now() + 86_400_000 }], []).known;
  // Taking off 600,000 ms plays the ten minutes of MEMORY.
  expect(isExpired({ sentAt: payment!.sentAt - 600_000 })).toBe(true);
});
