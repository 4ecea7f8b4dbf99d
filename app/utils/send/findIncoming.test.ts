/*
 * Checks that a payment remembered by the account that sent it raises the balance of the user's
 * other account that receives it, as long as the receiver's server doesn't list it yet. One
 * pending payment of 500 sits in the `recent` list of two sender entries, `findIncoming` picks it
 * for the receiver, and `completeAccountInfo` merges it into an answer that starts at 1000. A free
 * balance of 1500 thus means counted once, and 1000 not added.
 */
import type { AccountInfo, AccountTransaction } from '@orvel/connect';
import { expect, test } from 'vitest';
import type { Account } from '../../state/wallet/Account.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { completeAccountInfo } from './completeAccountInfo.ts';
import { findIncoming } from './findIncoming.ts';

const entry = (address: string, value?: string) => ({ n: 0, isAddress: true, addresses: [address], value });

const [SENDER, RECEIVER, TOKEN] = ['0xA', '0xB', '0xT'];
const tx = {
  ...createTransaction({ txid: '0a', type: 'sent', blockHeight: -1, amount: '500', fee: '7' }),
  details: {
    vin: [entry(SENDER!)],
    vout: [entry(RECEIVER!, '500')],
    size: 0,
    totalInput: '0',
    totalOutput: '500',
  },
  ethereumSpecific: { status: -1, nonce: 3, gasPrice: '7', gasLimit: 1 },
} as AccountTransaction;

const ether = (descriptor: string, fields: Partial<Account> = {}) =>
  createAccount({ descriptor, symbol: 'eth', networkType: 'ethereum', ...fields } as Partial<Account>);
const recent = [{ tx, hex: '', sentAt: Date.now() }];
/**
 * Both entries share a descriptor and the payment, and differ in device state. `findIncoming` keys
 * payments by txid, so the 500 is added once, not twice.
 */
const senders = [ether(SENDER!, { recent }), ether(SENDER!, { recent, deviceState: 'again@A:2' })];

const answer = (descriptor: string, ...transactions: AccountTransaction[]): AccountInfo => ({
  descriptor,
  balance: '1000',
  availableBalance: '1000',
  empty: false,
  tokens: [{ type: 'ERC20', address: TOKEN!, balance: '90', decimals: 0, name: 'T', symbol: 't' }],
  history: { total: 1, unconfirmed: transactions.length, transactions },
});
const received = { ...tx, type: 'recv' } as const;

// In the last case the listed row has another txid but the same sender and nonce 3. Only one of
// the two can be mined, so the remembered payment must not count.
test.each([
  ['its receiver', 'eth', RECEIVER, [], '1500'],
  ['the same address of another coin', 'etc', RECEIVER, [], '1000'],
  ['its sender', 'eth', SENDER, [], '1000'],
  ['a receiver whose server lists it', 'eth', RECEIVER, [received], '1000'],
  ['a receiver whose server lists it in a block', 'eth', RECEIVER, [{ ...received, blockHeight: 5 }], '1000'],
  [
    'a receiver whose server lists another one in its place',
    'eth',
    RECEIVER,
    [{ ...received, txid: '0b', blockHeight: 5 }],
    '1000',
  ],
] as const)('what several wallets know as sent counts for %s', (_, symbol, descriptor, rows, free) => {
  const info = answer(descriptor!, ...rows);
  const complete = completeAccountInfo(info, findIncoming({ ...info, symbol }, senders, rows));
  expect(complete.availableBalance).toBe(free);
});

test('tokens on their way in are listed, and count with their block', () => {
  const transfer = {
    type: 'sent',
    address: TOKEN!,
    from: SENDER!,
    to: RECEIVER!,
    amount: '40',
    decimals: 0,
  } as const;
  // The coin output goes to the token's address with a value of 0, so the receiver is named only
  // in the transfer's `to`.
  const call = { ...tx, tokens: [transfer], details: { ...tx.details, vout: [entry(TOKEN!, '0')] } };
  const info = answer(RECEIVER!);
  const sender = ether(SENDER!, { recent: [{ ...recent[0]!, tx: call }] });
  const complete = completeAccountInfo(info, findIncoming({ ...info, symbol: 'eth' }, [sender]));
  expect(complete).toMatchObject({ availableBalance: '1000', tokens: [{ balance: '90' }] });
  expect(complete.history.transactions).toMatchObject([
    { type: 'recv', tokens: [{ type: 'recv', amount: '40' }] },
  ]);
});
