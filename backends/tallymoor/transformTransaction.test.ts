/*
 * Checks how transformTransaction sees a transaction from an account: its type, amounts and
 * targets. Small makers build addresses, entries and token transfers, and each case of a table is
 * laid over a common base transaction, so it states only what matters to it. Two more tests cover
 * the sequence numbers that allow a replacement and a transaction without inputs or outputs.
 */
import { expect, test } from 'vitest';
import type { AccountAddresses, AccountTransaction, TallymoorTransaction } from '../records.ts';
import { removeEmpty } from '../workers/removeEmpty.ts';
import { transformTransaction } from './transformTransaction.ts';

const own = (address: string, path: string) => ({
  address,
  path,
  transfers: 1,
  balance: '0',
  sent: '0',
  received: '0',
});
/**
 * All four of these are the account's own; 'shop', 'them' and '0xc' in the cases belong to others.
 */
const addresses: AccountAddresses = {
  change: [own('change', "m/84'/0'/0'/1/0"), own('change2', "m/84'/0'/0'/1/1")],
  used: [own('used', "m/84'/0'/0'/0/0")],
  unused: [own('fresh', "m/84'/0'/0'/0/1")],
};
/**
 * The value may be left out, as in the token cases: the totals then have to come out as '0', or
 * sent tokens would get the contract as a target.
 */
const entry = (address: string, value?: string, n = 0) => ({
  n,
  addresses: [address],
  isAddress: true,
  value,
});
const transfer = (from: string, to: string) => ({ from, to, token: '0xc', symbol: 'C', value: '7' });

/**
 * A target is written as its address, with '!' after it when it is one of the account's own
 * outputs.
 */
type Case = [
  name: string,
  tx: Partial<TallymoorTransaction>,
  expected: Partial<AccountTransaction>,
  targets: string[],
];

/**
 * In the first case 500 from own inputs less 90 of change is 410 spent, and less the fee of 10
 * that leaves 400 sent. For ether on its way the fee is the most it may cost, 20000000000 times
 * 21000, while totalSpent still adds the given fees of '0'.
 */
const cases: Case[] = [
  [
    'a payment with change',
    {
      vin: [entry('used', '300'), entry('used', '200')],
      vout: [entry('shop', '400'), entry('change', '90', 1)],
    },
    { type: 'sent', amount: '400', totalSpent: '410', fee: '10' },
    ['shop'],
  ],
  [
    'a payment received',
    { vin: [entry('them', '500')], vout: [entry('fresh', '400'), entry('them', '90', 1)] },
    { type: 'recv', amount: '400', totalSpent: '400' },
    ['fresh!'],
  ],
  [
    'a payment to oneself',
    { vin: [entry('used', '500')], vout: [entry('fresh', '400'), entry('change', '90', 1)] },
    { type: 'self', amount: '10', totalSpent: '10' },
    ['fresh!'],
  ],
  [
    'coins moved to change only',
    { vin: [entry('used', '500')], vout: [entry('change', '400'), entry('change2', '90', 1)] },
    { type: 'self', amount: '10', totalSpent: '10' },
    ['change!', 'change2!'],
  ],
  [
    "somebody else's business",
    { vin: [entry('them', '500')], vout: [entry('shop', '490')], value: '490' },
    { type: 'unknown', amount: '490', totalSpent: '490' },
    [],
  ],
  [
    'tokens received',
    {
      vin: [entry('them')],
      vout: [entry('0xc', '0')],
      value: '3',
      tokenTransfers: [transfer('them', 'used'), transfer('them', 'shop')],
    },
    {
      type: 'recv',
      amount: '0',
      totalSpent: '3',
      tokens: [expect.objectContaining({ type: 'recv', amount: '7' })],
    },
    [],
  ],
  [
    'tokens sent',
    {
      vin: [entry('used')],
      vout: [entry('0xc', '0')],
      value: '0',
      tokenTransfers: [transfer('used', 'shop')],
      ethereumSpecific: { status: 1, gasUsed: 5, gasPrice: '2', gasLimit: 9 },
    },
    {
      type: 'sent',
      amount: '0',
      totalSpent: '10',
      fee: '10',
      tokens: [expect.objectContaining({ type: 'sent' })],
    },
    [],
  ],
  [
    'ether on its way',
    {
      vin: [entry('used')],
      vout: [entry('shop', '70')],
      value: '70',
      fees: '0',
      ethereumSpecific: { status: -1, gasPrice: '20000000000', gasLimit: 21000 },
    },
    { type: 'sent', amount: '70', totalSpent: '70', fee: '420000000000000' },
    ['shop'],
  ],
  [
    'more than a float can count',
    { vin: [entry('used', '900719925474099300001')], vout: [entry('shop', '900719925474099299991')] },
    { type: 'sent', amount: '900719925474099299991', totalSpent: '900719925474099300001' },
    ['shop'],
  ],
];

test.each(cases)('%s', (_, tx, expected, targets) => {
  // The case's fields come last and win over the base: unless it names fees, they are '10'.
  const result = removeEmpty(
    transformTransaction('xpub', addresses, { txid: 'id', value: '0', fees: '10', ...tx }),
  );
  expect(result).toMatchObject(expected);
  expect(
    result.targets.map(
      ({ addresses: [address] = [], isAccountTarget }) => address + (isAccountTarget ? '!' : ''),
    ),
  ).toEqual(targets);
});

// 0xfffffffd is the highest number that still counts, and one such input is enough. Otherwise
// undefined is expected, not false.
test.each([
  [[0xfffffffd, 0xffffffff], true],
  [[0xfffffffe], undefined],
  [[0xffffffff], undefined],
  [[undefined], undefined],
])('inputs with sequences %j allow a replacement: %s', (sequences, rbf) => {
  const vin = sequences.map((sequence) => ({ ...entry('used', '1'), sequence }));
  expect(transformTransaction('used', undefined, { txid: 'id', value: '0', vin }).rbf).toBe(rbf);
});

test('a transaction with nothing in it counts nothing', () => {
  const { details } = transformTransaction('used', undefined, { txid: 'id', value: '0' });
  expect(details).toEqual({ vin: [], vout: [], size: 0, totalInput: '0', totalOutput: '0' });
});
