/*
 * Checks isSamePayment on pairs of a rival and the transaction it is held against, in that order.
 * The builders fill in what the check reads: receivers, outputs, fee and, for Ethereum, the call's
 * data.
 */
import type { AccountTransaction } from '@orvel/connect';
import { expect, test } from 'vitest';
import { createTransaction } from '../../testing/records.ts';
import { isSamePayment } from './isSamePayment.ts';

/**
 * Outputs and targets grow alike, so the merged payment still has no change. Its fee is that of
 * the first one alone.
 */
const payBoth = (...payments: AccountTransaction[]): AccountTransaction => ({
  ...payments[0]!,
  targets: payments.flatMap(({ targets }) => targets),
  details: { ...payments[0]!.details, vout: payments.flatMap(({ details }) => details.vout) },
});

/**
 * Without data it is a bitcoin payment. An empty string makes it an Ethereum one whose data wasn't
 * told, and then the check skips comparing it.
 */
const pay = (to: string, value: string, fee: string, data?: string): AccountTransaction => {
  const target = { n: 0, isAddress: true, addresses: [to], value, amount: value };
  const { details, ...rest } = createTransaction({ fee, targets: [target] });
  const ethereumSpecific = data === undefined ? undefined : { status: -1, nonce: 1, data };
  return { ...rest, ethereumSpecific, details: { ...details, vout: [target] } } as AccountTransaction;
};

/**
 * More outputs than targets count as change. The two tiny payments differ by 1000, less than the
 * fee of 9000, and are told apart by their change alone.
 */
const withChange = ({ details, ...tx }: AccountTransaction): AccountTransaction => ({
  ...tx,
  details: { ...details, vout: [...details.vout, { n: 1, isAddress: true, addresses: ['own'], value: '7' }] },
});

test.each<[string, AccountTransaction, AccountTransaction, boolean]>([
  [
    'a bump that takes its fee from the receiver',
    pay('bc1', '9900', '300'),
    pay('bc1', '10000', '200'),
    true,
  ],
  ['another payment to one receiver', pay('bc1', '5000', '300'), pay('bc1', '10000', '200'), false],
  [
    'another tiny payment to one receiver',
    withChange(pay('bc1', '5000', '9000')),
    withChange(pay('bc1', '6000', '2000')),
    false,
  ],
  ['a payment to somebody else', pay('bc2', '100', '300'), pay('bc1', '100', '200'), false],
  [
    'a payment to only one of two receivers',
    payBoth(pay('bc1', '10000', '300'), pay('bc3', '10000', '300')),
    payBoth(pay('bc1', '10000', '200'), pay('bc2', '10000', '200')),
    false,
  ],
  ['a bump of a token transfer', pay('0xT', '0', '3', '0xa9'), pay('0xt', '0', '2', '0xa9'), true],
  ['another token transfer', pay('0xT', '0', '3', '0xb0'), pay('0xT', '0', '2', '0xa9'), false],
  [
    'a bump of one that was told without its data',
    pay('0xT', '0', '3', '0xa9'),
    pay('0xT', '0', '2', ''),
    true,
  ],
  ['a bump, told without its data', pay('0xT', '0', '3', ''), pay('0xT', '0', '2', '0xa9'), true],
])('%s', (_, rival, tx, isSame) => expect(isSamePayment(rival, tx)).toBe(isSame));
