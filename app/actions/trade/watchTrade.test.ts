/*
 * Polls a trade against a test store, with a SwapryAPI whose methods are stubbed or watched
 * wherever a partner is needed, so that the tests decide what it answers and when. A test puts one
 * trade with the key 'o' into the store, runs the watch or the start of the app, and then reads
 * the trade back and counts what was asked. What carries over from poll to poll lives in the
 * store: the trade's needsConfirmation and isOpen, the question numbers and the confirmations
 * under way. The last tests begin with a payment in doubt, which has to be settled before the
 * partner may be told.
 */
import { expect, test, vi } from 'vitest';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import { createDeferred, type Deferred } from '../../state/createDeferred.ts';
import { INVALID_RESPONSE, NO_RESPONSE } from '../../tables/PARTNER_ERRORS.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { saveDraft } from './formDraftActions.ts';
import { createTrade, updateTrade } from './tradeActions.ts';
import { watchTrade } from './watchTrade.ts';

const start = (needsConfirmation = false) => {
  const account = createAccount();
  const partner = new SwapryAPI();
  const asked: { path: string; answer: Deferred<unknown> }[] = [];
  // A request stays open until its deferred is resolved, so a test can give the answers in an
  // order of its own.
  vi.spyOn(partner, 'request').mockImplementation((path) => {
    asked.push({ path, answer: createDeferred() });
    return asked.at(-1)!.answer.promise;
  });
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState } = createTestStore({}, { state, services: { partner } });
  const sale = createTrade([], 'sell', { orderId: 'o', status: 'PENDING' }, account);
  dispatch(updateTrade({ ...sale, txid: 't', needsConfirmation }));
  // Stored under the account's key. applyStatus finds the account by the trade's descriptor and
  // removes this draft once the status is final.
  dispatch(saveDraft('sell', account.key, { cryptoInput: '1' }));
  return { asked, watch: () => dispatch(watchTrade('o', 0)), wallet: () => getState().wallet };
};

test('an older answer never overwrites a newer one, and a final status ends the watch and the draft', async () => {
  const { asked, watch, wallet } = start();
  // Without a confirmation to send, a poll makes one request, so asked[n] belongs to polls[n].
  // Their question numbers are 1 to 4.
  const polls = [watch(), watch(), watch(), watch()];
  const answer = async (index: number, status: string) => {
    asked[index]!.answer.resolve({ status });
    await polls[index];
    return wallet().coinmarket.trades[0]!.data.status;
  };
  expect(await answer(1, 'CHECKING')).toBe('CHECKING');
  // Question 1 is answered after question 2 has counted; since 1 < 2, its answer is dropped.
  expect(await answer(0, 'PENDING')).toBe('CHECKING');
  expect(await answer(2, 'SUCCESS')).toBe('SUCCESS');
  // The number of question 4 is the highest and wouldn't stop it. It is dropped because a sale
  // that has reached SUCCESS is no longer watched.
  expect(await answer(3, 'PENDING')).toBe('SUCCESS');
  await watch();
  expect(asked).toHaveLength(4);
  expect(wallet()).toMatchObject({ coinmarket: { trades: [{ txid: 't' }] } });
  expect(wallet().formDrafts).toEqual({});
});

test("a sale's confirmation is sent with each poll until the partner takes it for this order", async () => {
  const { asked, watch, wallet } = start(true);
  // The first two answers don't name this order, so report turns them into ERROR_RESPONSE and the
  // open sale is told of again. The third is accepted, and the fourth poll has nothing left to
  // confirm: 3 confirmations in all.
  for (const orderId of [null, 'another', 'o', 'o']) {
    const poll = watch();
    // Goes over the list once, without waiting. It works because both requests of a poll are out
    // when watch() returns; one made later would stay open and the poll would hang.
    for (const { answer } of asked) answer.resolve({ status: 'PENDING', orderId });
    await poll;
  }
  expect(asked.filter(({ path }) => path.endsWith('/confirm'))).toHaveLength(3);
  expect(wallet().coinmarket.trades).toMatchObject([{ key: 'o', needsConfirmation: false }]);
});

const DAY = 24 * 3_600_000;

// The last column is how often the partner is told in three polls. Once is enough for a closed
// trade, whatever the partner says, unless the error means that it wasn't heard at all. A voucher
// has no status and closes by age: 1 day is below the limit of 30, so it is told 3 times, and 40
// days is above it, so once.
test.each([
  ['a finished sale', 'sell', 'SUCCESS', 0, 'Unknown order', 1],
  ['a finished sale that it names no more', 'sell', 'SUCCESS', 0, '', 1],
  ['a finished sale that it has yet to hear of', 'sell', 'ERROR', 0, NO_RESPONSE, 3],
  ['a sale that has ended while it is out of order', 'sell', 'ERROR', 0, INVALID_RESPONSE, 3],
  ['an open sale', 'sell', 'PENDING', 0, 'Unknown order', 3],
  ['a swap that has failed', 'exchange', 'ERROR', 0, 'Unknown order', 1],
  ['a new voucher', 'spend', undefined, DAY, 'Unknown order', 3],
  ['an old voucher', 'spend', undefined, 40 * DAY, 'Unknown order', 1],
] as const)('of %s, a partner that never acknowledges it hears as long as it matters', async (...row) => {
  const [, tradeType, status, age, error, times] = row;
  const account = createAccount();
  const partner = new SwapryAPI();
  const request = vi.spyOn(partner, 'request').mockImplementation(async (path) => {
    if (error === NO_RESPONSE) throw new TypeError('Failed to fetch');
    // JSON.parse throws on this text, so the request rejects just as it does when the body of a
    // real answer isn't JSON.
    if (error === INVALID_RESPONSE) return JSON.parse('<html>Bad gateway');
    // A watch answer without a status is ignored by applyStatus, so the trade keeps the status of
    // its row through all three polls.
    return path.includes('/watch/') ? {} : { error };
  });
  const data = { orderId: 'o', paymentId: 'o', status, isDex: true };
  const sentAt = Date.now() - age;
  const date = new Date(sentAt).toISOString();
  const sent = { date, sentAt, txid: 't', needsConfirmation: true };
  const trade = { ...createTrade([], tradeType, data, account), ...sent };
  const state = createState({ wallet: { accounts: [account], coinmarket: { trades: [trade] } } });
  const { dispatch, getState } = createTestStore({}, { state, services: { partner } });
  // One after the other, since confirmPayment skips a trade whose confirmation is still on its
  // way. Polls that overlap would tell the partner less often.
  for (let polls = 0; polls < 3; polls++) await dispatch(watchTrade('o', 0));
  expect(request.mock.calls.filter(([path]) => !path.includes('/watch/'))).toHaveLength(times);
  // The trade keeps its own date: confirmPayment puts it back over the one in the update.
  expect(getState().wallet.coinmarket.trades).toMatchObject([{ txid: 't', date }]);
});

test('at the start, a payment in doubt is looked for, and the partner hears that it has arrived', async () => {
  const partner = new SwapryAPI();
  const confirm = vi.spyOn(partner, 'doSellConfirm').mockResolvedValue({ orderId: 'o', status: 'PENDING' });
  const sale = createTrade([], 'sell', { orderId: 'o', status: 'PENDING' }, createAccount());
  // confirmPayment leaves an open payment alone, so the look-up has to find it and clear isOpen
  // before the partner can hear of it.
  const trade = { ...sale, txid: 't', needsConfirmation: true, isOpen: true as const };
  const state = createState({ wallet: { coinmarket: { trades: [trade] } } });
  const answers = { blockchainGetTransactions: () => success([{ type: 'tallymoor', tx: {} }]) };
  const { dispatch, getState } = createTestStore(answers, { state, services: { partner } });
  dispatch({ type: '@orvel/ready' });
  // Nobody gets a promise for the work that the start sets off, so the test waits for its result
  // in the store.
  await vi.waitFor(() =>
    expect(getState().wallet.coinmarket.trades).toMatchObject([{ txid: 't', needsConfirmation: false }]),
  );
  expect(getState().wallet.coinmarket.trades[0]!.isOpen).toBeUndefined();
  expect(confirm).toHaveBeenCalledOnce();
});

const unknown = {
  success: false as const,
  payload: { code: 'veskar/websocket_error_message', error: 'txnNotFound' },
};

test('a payment that never arrived of an order that has ended is looked for once', async () => {
  const sale = createTrade([], 'sell', { orderId: 'o', status: 'ERROR' }, createAccount());
  // Sent at time 0, the payment has long expired. It has no sequence either, so an unknown
  // transaction is given up without a look at the account.
  const trade = { ...sale, txid: 't', sentAt: 0, needsConfirmation: true, isOpen: true as const };
  const state = createState({ wallet: { coinmarket: { trades: [trade] } } });
  const partner = new SwapryAPI();
  const request = vi.spyOn(partner, 'request');
  const answers = { blockchainGetTransactions: () => unknown };
  const { dispatch, getState, calls } = createTestStore(answers, { state, services: { partner } });
  for (let starts = 0; starts < 3; starts++) await dispatch(watchTrade('o', 0));
  // The txid stays, so a second look-up or a request is avoided only if the loss has cleared both
  // isOpen and needsConfirmation.
  expect(calls).toHaveLength(1);
  expect(request).not.toHaveBeenCalled();
  expect(getState().wallet.coinmarket.trades).toMatchObject([{ txid: 't', data: { status: 'ERROR' } }]);
});

// The trade was sent with the number 10. An account still at 10 hasn't used it; at 11 something
// has, and the listed history decides whether that could have been this payment. If the list may
// not reach back far enough, the txid has to stay, or the user could pay twice.
test.each([
  ['that was never used is free to be paid again', 10, 0, undefined],
  ['that another payment has used is free to be paid again', 11, 500_000_000, undefined],
  ['that may be older than what the server keeps stays paid', 11, 900_000_000, 't'],
])('an XRP trade with a number %s', async (_, sequence, blockTime, txid) => {
  const account = createAccount({ symbol: 'xrp', networkType: 'ripple' });
  const sale = createTrade([], 'sell', { orderId: 'o' }, account);
  const trade = { ...sale, sentAt: Date.UTC(2025, 0), txid: 't', sequence: 10, isOpen: true as const };
  const state = createState({ wallet: { coinmarket: { trades: [trade] } } });
  const info = { misc: { sequence }, history: { transactions: [{ blockTime }] } };
  const answers = { blockchainGetTransactions: () => unknown, getAccountInfo: () => success(info) };
  const { dispatch, getState } = createTestStore(answers, { state });
  await dispatch(watchTrade('o', 0));
  expect(getState().wallet.coinmarket.trades[0]!.txid).toBe(txid);
});
