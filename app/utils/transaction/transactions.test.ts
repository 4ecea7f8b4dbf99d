/*
 * Pins down how the transaction helpers treat pending, failed, chained and replaceable
 * transactions, and how they group, sort and price them. The cases build small records through the
 * factories and compare plain results, without a store or a backend. One pending Bitcoin payment
 * serves as the base for the replacement, failure and formatting tests, which override single
 * fields of it. Amounts going into those helpers are in base units, as a backend sends them.
 */
import type { AccountTransaction } from '@orvel/connect';
import { expect, test } from 'vitest';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { collectChainedTxs } from './collectChainedTxs.ts';
import { compactTxDiff } from './compactTxDiff.ts';
import { compareByBlockHeight } from './compareByBlockHeight.ts';
import { formatTxDetails } from './formatTxDetails.ts';
import { getRbfParams } from './getRbfParams.ts';
import { getWholeDay } from './getWholeDay.ts';
import { groupTransactionsByDay } from './groupTransactionsByDay.ts';
import { markFailedEthereumTx } from './markFailedEthereumTx.ts';
import { txFeeRate } from './txFeeRate.ts';
import { isTxPending, txConfirmations } from './txStatus.ts';
import { hasNoKnownTargets, targetAmount } from './txTargets.ts';

const details = { vin: [], vout: [], size: 141, totalInput: '0', totalOutput: '0' };
/**
 * A pending transaction whose inputs spend outputs of the given ids; this link is what makes a
 * chain.
 */
const pending = (txid: string, ...spent: string[]) =>
  createTransaction({
    txid,
    blockHeight: -1,
    details: { ...details, vin: spent.map((id) => ({ txid: id })) },
  });

test('what has no positive height is pending, comes first and has no confirmations', () => {
  expect([undefined, 0, -1, 5].map((blockHeight) => isTxPending({ blockHeight }))).toEqual([
    true,
    true,
    true,
    false,
  ]);
  // Missing and negative heights rank alike, so these two keep their order, as the sort is stable.
  // The confirmed ones follow from the highest block down.
  const heights = [{ blockHeight: 100 }, { id: 1 }, { blockHeight: 120 }, { id: 2, blockHeight: -1 }];
  expect(heights.sort(compareByBlockHeight)).toEqual([
    { id: 1 },
    { id: 2, blockHeight: -1 },
    { blockHeight: 120 },
    { blockHeight: 100 },
  ]);
  // The block that holds the transaction counts as well: 120 - 120 + 1 = 1.
  expect([0, 120].map((blockHeight) => txConfirmations({ blockHeight }, 120))).toEqual([0, 1]);
});

test('a chain of pending transactions is followed over accounts', () => {
  // Account b's transaction spends an output of account a's, so the search can't stay within one
  // account.
  const chain = collectChainedTxs('first', {
    a: [pending('second', 'first'), createTransaction({ txid: 'confirmed' })],
    b: [pending('third', 'second', 'first')],
  });
  expect(chain.map(({ key, txs }) => [key, txs.map(({ txid }) => txid)])).toEqual([
    ['a', ['second']],
    ['b', ['third']],
    ['b', ['third']],
  ]);
});

test('a long chain between two own accounts takes no time', () => {
  // Both accounts list the same 25 transactions. A walk that followed both copies at each link
  // would double its work 25 times, to some 33 million paths.
  const list = Array.from({ length: 25 }, (_, i) => pending(`${i + 1}`, `${i}`));
  const [first] = collectChainedTxs('0', { a: list, b: list });
  expect(first!.txs).toHaveLength(25);
});

test('what is removed and added at the same height stays', () => {
  const at = (txid: string, blockHeight: number) => createTransaction({ txid, blockHeight });
  // Transaction a leaves and returns at height 5, so it drops out of both lists. Transaction b
  // goes from pending to block 6, a real change that has to remain in both.
  const change = { newTransactions: [], add: [at('a', 5), at('b', 6)], remove: [at('a', 5), at('b', -1)] };
  expect(compactTxDiff(change)).toEqual({ newTransactions: [], add: [at('b', 6)], remove: [at('b', -1)] });
});

/**
 * The flag isAccountTarget is what hides this amount in a sent or self transaction; in a received
 * one the 3 is shown.
 */
const own = { n: 0, addresses: ['a'], isAddress: true, amount: '3', isAccountTarget: true };
const foreign = { n: 1, addresses: ['b'], isAddress: true, amount: '4' };
const data = { n: 2, addresses: ['OP_RETURN (hello)'], isAddress: false, amount: '0' };

// In the first row both targets belong to the account and have no amount to show, so the first
// takes the whole 0.1. In the third, the foreign target has its own 4, so the first stays blank.
// An amount of '0' counts as none, which keeps data outputs blank too.
test.each([
  ['self', '0.1', [own, own], ['0.1', undefined]],
  ['recv', '6', [own, own], ['3', '3']],
  ['sent', '4', [own, foreign], [undefined, '4']],
  ['sent', '4', [data, foreign], [undefined, '4']],
  ['sent', '8', [foreign, foreign], ['4', '4']],
  ['sent', '8', [{ ...foreign, amount: undefined }], ['8']],
] as const)('what was %s, %s in all, is shown once', (type, amount, targets, shown) => {
  // The copies matter: targetAmount knows the first target by identity, and some rows hold the
  // same object twice. Shared, the second could pass for the first and show the whole amount
  // again.
  const transaction = createTransaction({ type, amount, targets: targets.map((target) => ({ ...target })) });
  expect(transaction.targets.map((target) => targetAmount(target, transaction))).toEqual(shown);
});

test('a transaction without addresses has no known targets', () => {
  expect(hasNoKnownTargets(createTransaction({ type: 'sent', targets: [foreign] }))).toBe(false);
  expect(hasNoKnownTargets(createTransaction())).toBe(true);
});

test('the fee rate is a whole number, rounded up', () => {
  // 1000 / 141 is about 7.09 and becomes 8.
  expect(txFeeRate({ fee: '1000', details: { size: 141 } })).toBe('8');
  // The virtual size goes before the size: 3243 / 141 is exactly 23, whereas 222 bytes would give
  // 15.
  expect(txFeeRate({ fee: '3243', details: { size: 222, vsize: 141 } })).toBe('23');
  // With decimals the fee is read in the coin's unit: 0.00001 is 1000 base units, and 1000 / 3
  // rounds up to 334.
  expect(txFeeRate({ fee: '0.00001', details: { size: 3 } }, 8)).toBe('334');
  // A size of zero is answered before the division.
  expect(txFeeRate({ fee: '1000', details: { size: 0 } })).toBe('0');
});

const address = (name: string) => ({
  address: name,
  path: `path of ${name}`,
  transfers: 1,
  balance: '0',
  sent: '0',
  received: '0',
});

/**
 * The lists decide what is the account's own: the input below is at a used address, and the output
 * at a change address is taken for change.
 */
const bitcoinAccount = createAccount({
  addresses: { change: [address('change')], used: [address('used')], unused: [] },
});
/**
 * The sums agree: 20000 in, less 15000 and 4000 out, leaves the fee of 1000. The text of the data
 * output has a replacement character where the byte ff was, so the exact bytes can come from the
 * hex alone.
 */
const sent = {
  ...createTransaction({ type: 'sent', blockHeight: -1, rbf: true, fee: '1000' }),
  details: {
    ...details,
    vin: [{ txid: 'p', vout: 1, addresses: ['used'], value: '20000' }],
    vout: [
      { addresses: ['target'], isAddress: true, value: '15000' },
      { addresses: ['change'], isAddress: true, value: '4000' },
      { addresses: ['OP_RETURN (\ufffd\0é)'], hex: '6a04ff00c3a9', isAddress: false, value: '0' },
    ],
  },
} as AccountTransaction;

test('a pending payment can be rebuilt with a higher fee', () => {
  // The expected data is the output's hex without its leading 6a04. The rate is the old fee over
  // the size, 1000 / 141 rounded up.
  expect(getRbfParams(sent, bitcoinAccount)).toMatchObject({
    utxo: [{ txid: 'p', vout: 1, amount: '20000', path: 'path of used', required: true }],
    outputs: [
      { type: 'payment', address: 'target', amount: '15000', formattedAmount: '0.00015' },
      { type: 'change', address: 'change', amount: '4000' },
      { type: 'opreturn', dataHex: 'ff00c3a9' },
    ],
    changeAddress: { address: 'change' },
    feeRate: '8',
    baseFee: 1000,
  });
});

// Each row spoils one condition of the payment that the test above rebuilds, so a refusal can be
// put down to that change.
test.each<[string, Partial<AccountTransaction>]>([
  ['is confirmed', { blockHeight: 5 }],
  ['was received', { type: 'recv' }],
  ["isn't known to be the account's", { type: 'unknown' }],
  [
    'others pay into',
    { details: { ...sent.details, vin: [...sent.details.vin, { txid: 'q', addresses: ['foreign'] }] } },
  ],
  ['is final', { rbf: undefined }],
  [
    'has data whose bytes are not known',
    { details: { ...sent.details, vout: [{ addresses: ['OP_RETURN (hi)'], isAddress: false }] } },
  ],
  [
    'pays to several keys at once',
    { details: { ...sent.details, vout: [{ addresses: ['change', 'b'], isAddress: true, value: '5' }] } },
  ],
  [
    'pays nobody knows how much',
    { details: { ...sent.details, vout: [{ addresses: ['target'], isAddress: true }] } },
  ],
  [
    'has data in two pieces',
    { details: { ...sent.details, vout: [{ hex: '6a01680169', isAddress: false }] } },
  ],
])('no replacement for a transaction that %s', (_, change) => {
  // The spread is shallow: a row's details replace the whole object, which is why the rows spread
  // the original details themselves.
  expect(getRbfParams({ ...sent, ...change }, bitcoinAccount)).toBeUndefined();
});

/**
 * Call data of an ERC-20 transfer: the function's selector, then receiver and amount, each padded
 * to 64 hex digits. The amount is 1.5 * 10^18 in hex.
 */
const TRANSFER = `a9059cbb${'b'.padStart(64, '0')}${'14d1120d7b160000'.padStart(64, '0')}`;

// The called contract makes the difference. The first and last rows carry the same data, but just
// the first is sent to the token's own contract; the last must keep the proxy as its receiver.
test.each([
  [
    'a transfer of tokens as a transfer',
    '0xDai',
    TRANSFER,
    { address: '0xB', token: '0xDai', formattedAmount: '1.5' },
  ],
  ['a swap as the call that it is', '0xPool', '38ed1739', { address: '0xPool', formattedAmount: '0' }],
  [
    'a transfer through another contract as a call',
    '0xProxy',
    TRANSFER,
    { address: '0xProxy', formattedAmount: '0' },
  ],
])('a replacement keeps the nonce and rebuilds %s', (_, to, data, output) => {
  // The account's next nonce is 8, yet the replacement must reuse 7: with another nonce it would
  // be a second transaction beside the first.
  const account = createAccount({ networkType: 'ethereum', symbol: 'eth', misc: { nonce: '8' } });
  const transaction = {
    ...sent,
    tokens: [
      { type: 'sent', address: '0xDai', decimals: 18, amount: '1500000000000000000', from: '0xA', to: '0xB' },
    ],
    details: { ...details, vout: [{ addresses: [to], value: '0' }] },
    ethereumSpecific: { nonce: 7, gasPrice: '3500000001', data: `0x${data}` },
  } as AccountTransaction;
  const params = getRbfParams(transaction, account);
  // The data loses its 0x prefix, and the gas price is given in gwei without rounding.
  expect(params).toMatchObject({ ethereumNonce: 7, ethereumData: data, feeRate: '3.500000001' });
  // The outputs are compared in full, so a call that came back with a token would fail here.
  expect(params?.outputs).toEqual([{ type: 'payment', amount: expect.any(String), ...output }]);
});

test('what failed for others has moved and cost nothing', () => {
  // Confirmed, because a pending transaction isn't marked as failed.
  const received = { ...sent, type: 'recv' as const, blockHeight: 5 };
  const nothing = { type: 'unknown', amount: '0', totalSpent: '0', targets: [] };
  expect(markFailedEthereumTx({ ...received, ethereumSpecific: { status: 0 } })).toMatchObject(nothing);
  expect(markFailedEthereumTx({ ...received, isFailed: true })).toMatchObject(nothing);
  // The account's own payment keeps its place as a failure instead of turning into an unknown
  // transaction.
  expect(markFailedEthereumTx({ ...sent, blockHeight: 5, isFailed: true }).type).toBe('failed');
});

test('a confirmed transaction without effect has failed', () => {
  // The base payment has height -1, so status 0 doesn't count until the second check puts it into
  // block 5.
  const transaction = { ...sent, ethereumSpecific: { status: 0 } };
  expect(markFailedEthereumTx(transaction).type).toBe('sent');
  expect(markFailedEthereumTx({ ...transaction, blockHeight: 5 }).type).toBe('failed');
});

test('inputs and outputs are shown in the unit of the network', () => {
  // With 8 decimals, 20000 becomes 0.0002 without trailing zeros. The total is made to differ from
  // the input, so the two can't be mixed up.
  const { vin, totalInput } = formatTxDetails({ details: { ...sent.details, totalInput: '20005' } }, 'btc');
  expect(vin[0]!.value).toBe('0.0002');
  expect(totalInput).toBe('0.00020005');
});

test('days are those of the clock on the wall; holes are passed over', () => {
  // Block times are in seconds, while getTime gives milliseconds.
  const at = (txid: string, date: Date, blockHeight: number) =>
    createTransaction({ txid, blockHeight, blockTime: date.getTime() / 1000 });
  // Indexes 2 to 4 stay empty, as in a list whose middle pages aren't loaded.
  const list: WalletTransaction[] = [];
  // Months count from 0 here, so 2 is March, but from 1 in the expected keys. Dates built from
  // local parts keep the test independent of the time zone.
  list[0] = at('late', new Date(2021, 2, 7, 23, 30), 12);
  list[1] = pending('new');
  list[5] = at('next', new Date(2021, 2, 8, 0, 30), 13);
  list[6] = at('early', new Date(2021, 2, 7, 0, 1), 11);
  const days = [...groupTransactionsByDay(list)].map(([day, txs]) => [day, ...txs.map(({ txid }) => txid)]);
  // The order isn't that of the list: the pending group leads, and the later day comes first
  // although it stands at index 5.
  expect(days).toEqual([
    ['pending', 'new'],
    ['2021-3-8', 'next'],
    ['2021-3-7', 'late', 'early'],
  ]);
});

test("a day's sum counts its neighbouring pages, or isn't told", () => {
  const list = [8, 7, 7, 7, 6].map((day, index) =>
    createTransaction({ txid: `${index}`, blockTime: new Date(2021, 2, day).getTime() / 1000 }),
  );
  // The page consists of one transaction; the rest of its day has to be found around it in the
  // list.
  const find = (index: number, hasMore = false) =>
    getWholeDay(list, [list[index]!], hasMore)?.map(({ txid }) => txid);
  // Index 2 gets its neighbours 1 and 3 from the same day. More history on the server doesn't
  // matter there, since an older day follows in the list.
  expect([find(0, true), find(2, true), find(4)]).toEqual([['0'], ['2', '1', '3'], ['4']]);
  // The last day touches the end of the list, so unloaded transactions could belong to it.
  expect(find(4, true)).toBeUndefined();
  // Deleting leaves a hole and keeps the other indexes, so the day around index 2 can't be known
  // in full.
  delete list[3];
  expect(find(2)).toBeUndefined();
});
