/*
 * Checks what a caller and the user learn after a signed transaction is pushed, whether the
 * backend accepts it, refuses it or loses the answer. The tests build a store whose backend calls
 * are replaced by small functions, dispatch the action, then compare the response with the toasts
 * the store collected. Queues emptied by shift() script how successive backend calls differ.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { broadcastSignedTransaction } from './broadcastSignedTransaction.ts';
import { pushTransaction } from './pushTransaction.ts';

/**
 * The literal type of success lets this failure stand beside success() results in one array.
 */
const fail = (code: string) => ({ success: false as const, payload: { code, error: 'Gone' } });

test('a payment that the ledger turned down but keeps may still go out', async () => {
  const { dispatch, toasts } = createTestStore({ pushTransaction: () => fail('veskar/transaction_kept') });
  const account = createAccount({ symbol: 'xrp', networkType: 'ripple' });
  const response = await dispatch(pushTransaction('00', account));
  expect(response).toMatchObject({ success: true, isOpen: true });
  expect(toasts).toMatchObject([{ entry: { type: 'tx-push-kept' } }]);
});

test.each([
  [
    'a ledger holds it',
    { validated: true, meta: { TransactionResult: 'tesSUCCESS' } },
    { isOpen: undefined },
    [],
  ],
  [
    'it failed in one',
    { validated: true, meta: { TransactionResult: 'tecPATH_DRY' } },
    false,
    ['sign-tx-error'],
  ],
  ['no ledger has held it for 40 seconds', {}, { isOpen: true }, ['tx-push-unknown']],
])('an XRP payment that was applied is open until %s', async (_, tx, result, told) => {
  // Polling waits on timers, so the clock is faked and 40 seconds pass at once.
  vi.useFakeTimers();
  // Registered before the assertions, so real timers return for later tests even when one fails.
  onTestFinished(() => void vi.useRealTimers());
  const answers = [{}, {}];
  const { dispatch, toasts } = createTestStore({
    pushTransaction: () => success({ txid: 'ab' }),
    // The first two lookups get an empty tx and the rest get the row's tx; in the last row that is
    // also {}, so no result ever turns up.
    blockchainGetTransactions: () => success([{ type: 'ripple', tx: answers.shift() ?? tx }]),
  });
  // Not awaited here: the promise may settle only once the fake clock moves on.
  const pushed = dispatch(pushTransaction('00', createAccount({ symbol: 'xrp', networkType: 'ripple' })));
  await vi.advanceTimersByTimeAsync(41_000);
  const response = await pushed;
  // A failed response collapses to false, which is what the tecPATH_DRY row expects.
  expect(response.success && { isOpen: response.isOpen }).toEqual(result);
  expect(toasts.map(({ entry }) => entry.type)).toEqual(told);
});

test('an XRP payment that reaches a server only at the second attempt has left', async () => {
  const pushes = [fail('veskar/connect'), success({ txid: 'ab' })];
  const tx = { validated: true, meta: { TransactionResult: 'tesSUCCESS' } };
  const { dispatch } = createTestStore({
    pushTransaction: () => pushes.shift()!,
    blockchainGetTransactions: () => success([{ type: 'ripple', tx }]),
  });
  const account = createAccount({ symbol: 'xrp', networkType: 'ripple' });
  expect(await dispatch(pushTransaction('00', account))).toMatchObject({ success: true });
});

test('a lost answer is looked up at the next backend when the old one was just ending', async () => {
  // The first lookup fails and the second finds the transaction, so the push counts as a success
  // and no toast appears.
  const lookups = [fail('veskar/worker_runtime'), success([{ tx: {} }])];
  const { dispatch, toasts } = createTestStore({
    pushTransaction: () => fail('veskar/websocket_runtime_error'),
    blockchainGetTransactions: () => lookups.shift()!,
  });
  const response = await dispatch(
    pushTransaction('0x00', createAccount({ symbol: 'eth', networkType: 'ethereum' })),
  );
  expect([response.success, toasts]).toEqual([true, []]);
});

test.each([
  ['a known wallet names its account', [createAccount()], 'tx-sent'],
  ['a wallet that was unplugged meanwhile leaves no key behind', [], 'raw-tx-sent'],
])('the payment of %s', async (_, accounts, type) => {
  const transaction = { inputs: [], outputs: [], outputsPermutation: [] };
  const send = {
    signedTx: { tx: '00', coin: 'btc' },
    precomposedTx: { totalSpent: '2', fee: '1', transaction },
  };
  // The same account is passed to the action in both rows; only the accounts in state differ, and
  // they decide the toast type.
  const state = createState({ wallet: { accounts, send: send as never } });
  const { dispatch, toasts } = createTestStore({ pushTransaction: () => success({ txid: 'ab' }) }, { state });
  await dispatch(broadcastSignedTransaction(createAccount()));
  expect(toasts).toMatchObject([{ entry: { type, txid: 'ab' } }]);
});
