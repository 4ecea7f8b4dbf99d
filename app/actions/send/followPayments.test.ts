/*
 * Runs followPayments on a store whose server is a mock. The table ages one XRP payment past its
 * waiting time, lets its lookup fail with a given error and compares the toasts that follow. The
 * last test takes two wallets that hold the same payment and checks that forgetting it in one
 * clears both and returns the draft to the sender.
 */
import type { AccountInfo, AccountTransaction } from '@orvel/connect';
import { expect, test, vi } from 'vitest';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { followPayments } from './followPayments.ts';

const tx = createTransaction({ type: 'sent', txid: 'old', blockHeight: undefined }) as AccountTransaction;
const old: RecentPayment = { tx, hex: '00', sequence: 10, sentAt: 0 };
/**
 * Has sequence 10 as well, so the ledger can hold just one of the two.
 */
const next: RecentPayment = { ...old, tx: { ...tx, txid: 'next' }, sentAt: Date.now(), isTaken: true };

test.each<[string, RecentPayment[], sequence: number, error: string, told: string[]]>([
  ['nobody has', [old], 10, 'Transaction not found.', ['tx-lost']],
  ['a busy server says nothing about', [old], 10, 'Too many requests', []],
  ['is older than what the server keeps', [old], 11, 'txnNotFound', []],
  ['has lost its number to the next one', [old, next], 11, 'txnNotFound', ['tx-lost']],
])('an XRP payment that %s after ten minutes is told so', async (_, recent, sequence, error, told) => {
  const account = createAccount({ symbol: 'xrp', networkType: 'ripple', recent });
  const lookUp = vi.fn(() => ({
    success: false as const,
    payload: { code: 'veskar/websocket_error_message', error },
  }));
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, toasts } = createTestStore({ blockchainGetTransactions: lookUp }, { state });
  // The history is the same in each case, so what separates the last two is whether the account's
  // own recent payments include the one that took the number.
  const info = { misc: { sequence }, history: { transactions: [next.tx] } } as Partial<AccountInfo>;
  dispatch(followPayments(account, info as AccountInfo, []));
  await vi.waitFor(() => expect(lookUp).toHaveBeenCalled());
  // Lets what follows the lookup run first: an empty list of toasts would otherwise match too
  // early.
  await new Promise((resolve) => setTimeout(resolve));
  expect(toasts.map(({ entry }) => entry.type)).toEqual(told);
});

test("a lost payment's draft is back in its own wallet, whichever wallet of the seed has missed it", async () => {
  const values = { outputs: [] };
  const payment = { ...old, sentAt: Date.now() };
  const sender = createAccount({ recent: [{ ...payment, draft: values }] });
  // Knows the payment but has no draft of it, as the form was filled in the other wallet.
  const twin = { ...sender, deviceState: 'again', key: 'again', recent: [payment] };
  const state = createState({ wallet: { accounts: [sender, twin] } });
  const { dispatch, getState } = createTestStore({}, { state });
  dispatch(followPayments(twin, { history: {} } as AccountInfo, [{ payment }]));
  expect(getState().wallet.accounts.flatMap(({ recent }) => recent)).toEqual([]);
  expect(getState().wallet.send.drafts).toEqual({ [sender.key]: values });
});
