import { expect, test } from 'vitest';
import { createTransaction } from '../../testing/records.ts';
import { findPendingApproval } from './findPendingApproval.ts';

const [to, spender] = ['1', '2'].map((digit) => digit.repeat(40));
const approve = (units: number) =>
  `0x095ea7b3${spender!.padStart(64, '0')}${units.toString(16).padStart(64, '0')}`;
const HEIGHT = 500;

test.each([
  ['one that waits for its block', { blockHeight: -1 }, 50, true],
  ['one that was just mined', { blockHeight: HEIGHT - 5 }, 50, true],
  ['one whose block is news here, too', { blockHeight: HEIGHT + 1 }, 50, true],
  ['one that every node knows', { blockHeight: HEIGHT - 50 }, 50, false],
  ['one that failed', { blockHeight: HEIGHT, type: 'failed' }, 50, false],
  ['one for less', { blockHeight: HEIGHT }, 51, false],
  ['one in place of a revocation', { blockHeight: HEIGHT }, 0, false],
] as const)('whether an approval is there already: %s', (_, change, units, isFound) => {
  const sent = createTransaction({ txid: 'sent', ...change });
  const vout = [{ ...sent.details.vout[0]!, addresses: [`0x${to}`] }];
  const ethereumSpecific = { data: approve(50) } as typeof sent.ethereumSpecific;
  const transactions = [{ ...sent, ethereumSpecific, details: { ...sent.details, vout } }];
  const found = findPendingApproval(transactions, HEIGHT, { to: `0x${to}`, data: approve(units) });
  expect(found).toBe(isFound ? 'sent' : undefined);
});
