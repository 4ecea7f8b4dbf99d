/*
 * Checks how transactions that still wait change an account's balances. countWaiting works on a
 * server's answer, completeAccountInfo adds what was sent recently, and getSpendableEther tells
 * what may be spent of the result. The cases centre on counting a payment exactly once: when a
 * bump replaces it, when the server has counted it already, or when it was mined out of sight of
 * the first page.
 */
import type { AccountInfo, AccountTransaction } from '@orvel/connect';
import { expect, test } from 'vitest';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { toWalletTransaction } from '../transaction/toWalletTransaction.ts';
import { completeAccountInfo, countWaiting } from './completeAccountInfo.ts';
import { getSpendableEther } from './getSpendableEther.ts';
import { toAccountInfo } from './toAccountInfo.ts';

const SENDER = '0xA';
const TOKEN = '0xT';

/**
 * A waiting transfer of 4000 token units. With a gas limit of 1 the fee equals the gas price,
 * which keeps the sums below easy to follow.
 */
const transfer = (txid: string, gasPrice: string): AccountTransaction => ({
  ...(createTransaction({ txid, blockHeight: -1, amount: '0', fee: gasPrice }) as AccountTransaction),
  type: 'sent',
  tokens: [{ type: 'sent', address: TOKEN, from: SENDER, to: '0xB', amount: '4000', decimals: 2 }],
  details: {
    vin: [{ n: 0, isAddress: true, addresses: [SENDER] }],
    vout: [{ n: 0, isAddress: true, addresses: [TOKEN], value: '0' }],
    size: 0,
    totalInput: '0',
    totalOutput: '0',
  },
  ethereumSpecific: { status: -1, nonce: 3, gasPrice, gasLimit: 1, data: '0xa9' },
});

/**
 * Both have the same sender and nonce 3, so at most one of them can be mined.
 */
const [original, bump] = [transfer('old', '10'), transfer('new', '20')];
/**
 * The record of what was just sent, which the server may not list yet.
 */
const recent = [{ tx: bump, hex: '', sentAt: Date.now() }];

/**
 * Starts from 1000 in coin and 10000 token units, before anything that waits is taken off.
 */
const answer = (...transactions: AccountTransaction[]): AccountInfo => ({
  descriptor: SENDER,
  balance: '1000',
  availableBalance: '1000',
  empty: false,
  tokens: [{ type: 'ERC20', address: TOKEN, balance: '10000', decimals: 2, name: 'T', symbol: 't' }],
  history: { total: 1, unconfirmed: transactions.length, transactions },
});

// The bump's fee of 20 replaces the original's 10, which gives 1000 - 20 = 980, and the tokens go
// down once to 10000 - 4000 = 6000. Charging both would give 970 and 2000.
test("a bump of a token transfer takes the tokens once, on a server's answer and on the record", () => {
  const told = countWaiting(answer(original));
  const account = createAccount({
    ...told,
    symbol: 'eth',
    networkType: 'ethereum',
    tokens: [{ ...told.tokens![0]!, balance: '60' }],
  } as Parameters<typeof createAccount>[0]);
  const stored = toAccountInfo(account, [toWalletTransaction(original, account)]);
  for (const info of [told, stored])
    expect(completeAccountInfo(info, recent)).toMatchObject({
      availableBalance: '980',
      tokens: [{ balance: '6000' }],
    });
});

/**
 * A payment from somebody else, whose fee of 7 must not be charged to this account.
 */
const income = {
  ...original,
  txid: 'in',
  type: 'recv' as const,
  amount: '500',
  fee: '7',
  tokens: [],
  details: { ...original.details, vin: [{ n: 0, isAddress: true, addresses: ['0xB'] }] },
};

// The third column is the available balance that the server reports, the last what may be spent.
// With both transactions waiting, 1000 - 10 = 990 can be spent and 990 + 500 = 1490 is shown,
// whether or not the server had counted them itself.
test.each([
  ['counts what waits', [original, income], '1490', '990'],
  ['counts only blocks', [original, income], '1000', '990'],
  ['counts what comes in', [income], '1500', '1000'],
  ['leaves out what comes in', [income], '1000', '1000'],
])('ether on its way in is shown at once and spent later, on a server that %s', (...row) => {
  const [, rows, availableBalance, spendable] = row;
  const info = countWaiting({ ...answer(...rows), availableBalance });
  expect(info.availableBalance).toBe(String(Number(spendable) + 500));
  const account = createAccount({ ...info, symbol: 'eth' } as Parameters<typeof createAccount>[0]);
  const listed = rows.map((tx) => toWalletTransaction(tx, account));
  expect(getSpendableEther(account, listed)).toBe(spendable);
});

// While the bump waits, its fee and tokens come off. Once it has a block, the server's balances
// are taken as they are, with nothing more to subtract.
test.each([
  ['waits', bump, '980', '6000'],
  ['is mined', { ...bump, blockHeight: 5 }, '1000', '10000'],
])(
  'an original that a server still lists costs nothing once its bump %s',
  (_, tx, availableBalance, balance) => {
    const info = completeAccountInfo(countWaiting(answer(original, tx)), recent);
    expect(info).toMatchObject({ availableBalance, tokens: [{ balance }] });
    // The replaced original must also leave the history.
    expect(info.history.transactions).toEqual([tx]);
  },
);

test('a payment that was mined behind the first page counts once, before anybody has asked for it', () => {
  const own = { address: 'own', path: 'm', transfers: 1, balance: '0', sent: '0', received: '0' };
  const vin = [{ n: 0, isAddress: true, txid: 'coin', vout: 0, addresses: ['other'], value: '400' }];
  const vout = [{ n: 0, isAddress: true, addresses: [own.address], value: '300' }];
  const tx = { ...income, ethereumSpecific: undefined, details: { ...income.details, vin, vout } };
  // A full page of 25 payments in blocks 90 down to 66, none of which is the recent one.
  const page = Array.from({ length: 25 }, (_, i) => ({ ...tx, txid: `${i}`, blockHeight: 90 - i }));
  const countWith = (blockHeight: number) => {
    // The coin is the trace that the payment leaves outside the page. At height 40 it is mined and
    // already part of the 1000; at -1 it still waits, and its 300 come on top.
    const coin = { ...own, txid: tx.txid, vout: 0, amount: '300', blockHeight, confirmations: 1 };
    const info = { ...answer(...page), addresses: { change: [], used: [own], unused: [] }, utxo: [coin] };
    return completeAccountInfo(info, [{ tx, hex: '', sentAt: Date.now() }]).availableBalance;
  };
  expect([countWith(40), countWith(-1)]).toEqual(['1000', '1300']);
});

test("a stranger's call that waits takes no tokens off, whatever it says of them", () => {
  // The transfer names this account as the token's sender, but the transaction's input belongs to
  // 0xB.
  const call = { ...original, details: income.details };
  expect(countWaiting(answer(call)).tokens).toMatchObject([{ balance: '10000' }]);
});
