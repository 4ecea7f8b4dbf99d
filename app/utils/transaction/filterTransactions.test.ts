/*
 * Runs typed queries against five sample transactions and compares the ids found, in list order,
 * with the expected ones. The samples sit at the front of a longer list, so the filter has to cope
 * with holes behind them. In the table, an empty string on the right means that nothing is found.
 */
import { expect, test } from 'vitest';
import { createTransaction } from '../../testing/records.ts';
import { filterTransactionsByQuery } from './filterTransactions.ts';

/** By the clock on the wall. */
const at = (time: string) => Date.parse(time) / 1000;
const to = (address: string, amount: string) => [{ n: 1, isAddress: true, addresses: [address], amount }];

/**
 * "bbb" and "ccc" are one second apart on either side of a local midnight, which tests both edges
 * of a day. "aaa" has no block time, so no date finds it, not even "!=".
 */
const transactions = [
  createTransaction({ txid: 'aaa', blockHeight: -1, blockTime: undefined, targets: to('bc1Shop', '10.5') }),
  createTransaction({
    txid: 'bbb',
    type: 'sent',
    blockTime: at('2021-03-08T00:00:00'),
    targets: to('bc1Rent', '0.5'),
  }),
  createTransaction({ txid: 'ccc', blockTime: at('2021-03-07T23:59:59'), targets: to('bc1Own', '1.05') }),
  createTransaction({
    txid: 'ddd',
    type: 'unknown',
    amount: '7',
    blockTime: at('2021-03-06T12:00:00'),
    details: {
      vin: [{ n: 0, isAddress: true, addresses: ['bc1Source'] }],
      vout: [],
      size: 1,
      totalInput: '0',
      totalOutput: '0',
    },
  }),
  createTransaction({
    txid: 'eee',
    type: 'sent',
    amount: '0',
    blockTime: at('2021-03-01T12:00:00'),
    tokens: [
      {
        type: 'sent',
        amount: '260',
        from: '0xMine',
        to: '0xBaker',
        symbol: 'usdt',
        decimals: 6,
        address: '0xT',
      },
    ],
  }),
];
// A page that isn't loaded.
transactions.length = 30;

const labels = { outputLabels: { bbb: { 1: 'March Flat' } }, addressLabels: { bc1Own: 'From Anna' } };

// "0.5" as text is also found inside "10.5", while "= -.5" compares signed values and finds the
// sent 0.5 alone. "> 0 & anna | flat" finds "bbb" only because "&" binds tighter: "bbb" was sent
// and fails "> 0".
test.each([
  [' ', 'aaa bbb ccc ddd eee'],
  ['!=', 'aaa bbb ccc ddd eee'],
  ['2021-03-07', 'ccc'],
  ['< 2021-03-07', 'ccc ddd eee'],
  ['>2021-03-07', 'bbb ccc'],
  ['!= 2021-03-07', 'bbb ddd eee'],
  ['< 0', 'bbb eee'],
  ['> 1.05', 'aaa ccc'],
  ['= -.5', 'bbb'],
  ['= 105e-2', 'ccc'],
  ['!= 1.05', 'aaa bbb eee'],
  ['= -260', 'eee'],
  ['260', 'eee'],
  ['0xbaker', 'eee'],
  ['!= rent', ''],
  ['0.5', 'aaa bbb'],
  ['7', 'ddd'],
  ['flat', 'bbb'],
  ['ANNA', 'ccc'],
  ['bc1source', 'ddd'],
  ['cc', 'ccc'],
  ['CC', ''],
  ['anna | shop', 'aaa ccc'],
  ['> 0 & < 2021-03-07', 'ccc'],
  ['> 0 & anna | flat', 'bbb ccc'],
  ['flat | ', 'bbb'],
  ['flat & ', 'bbb'],
])('"%s" finds "%s"', (query, txids) => {
  const found = filterTransactionsByQuery(transactions, labels, query);
  expect(found.map(({ txid }) => txid).join(' ')).toBe(txids);
});
