/*
 * Runs followPayments, directly or through refreshAccount, against a store whose backend is a
 * handful of fake answers, and checks what becomes of payments the server doesn't list. A case
 * puts payments into an account's recent list, picks how pushing and looking up are answered, and
 * then reads toasts, recent payments, rows, balance or next number. The thunk returns nothing to
 * await, so the tests wait for a mock call or a state change, and often for one more timer turn,
 * before they assert. The fixtures at the top are spread into new objects for each case, and their
 * ages decide whether a payment is pushed again or settled.
 */
import type { AccountInfo, AccountTransaction } from '@orvel/connect';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { getNextNonce } from '../../utils/send/getNextNonce.ts';
import { isExpired } from '../../utils/send/isExpired.ts';
import { toWalletTransaction } from '../../utils/transaction/toWalletTransaction.ts';
import { changeRecentPayments } from './accountActions.ts';
import { followPayments } from './followPayments.ts';
import { refreshAccount } from './refreshAccount.ts';

/**
 * Without a block height it counts as pending, which settlePayment requires before it tells of a
 * loss.
 */
const tx = createTransaction({ type: 'sent', txid: 'old', blockHeight: undefined }) as AccountTransaction;
/**
 * Sent at the epoch, so its ten minutes are long over, and with no isTaken, so no server is known
 * to have had it.
 */
const old: RecentPayment = { tx, hex: '00', sequence: 10, sentAt: 0 };
/**
 * Shares sequence 10 with the payment above but is fresh and taken, which is what makes
 * settlePayment see that number as used by another payment.
 */
const next: RecentPayment = { ...old, tx: { ...tx, txid: 'next' }, sentAt: Date.now(), isTaken: true };
/** In the ledger's own seconds, from 2000 on. */
const LATER = 1;
/**
 * About 31.7 years before 2000, so in 1968 and thus before the payment's sentAt of 0 (1970),
 * whereas LATER falls after it. The third and fifth cases differ in this alone: only a history
 * reaching back beyond the payment proves that it is missing.
 */
const EARLIER = -1_000_000_000;

// The payment has sequence 10. An account still at 10 hasn't used that number, while 11 means that
// something has. In the fourth case the history is too short to prove a loss, but the other recent
// payment is taken with the same sequence 10, so the loss is told all the same.
test.each<[string, RecentPayment[], sequence: number, error: string, told: string[], blockTime?: number]>([
  ['nobody has', [old], 10, 'Transaction not found.', ['tx-lost']],
  ['a busy server says nothing about', [old], 10, 'Too many requests', []],
  ['is older than what the server keeps', [old], 11, 'txnNotFound', []],
  ['has lost its number to the next one', [old, next], 11, 'txnNotFound', ['tx-lost']],
  ['has lost its number to another computer', [old], 11, 'txnNotFound', ['tx-lost'], EARLIER],
])(
  'an XRP payment that %s after ten minutes is told so',
  async (_, recent, sequence, error, told, blockTime = LATER) => {
    const account = createAccount({ symbol: 'xrp', networkType: 'ripple', recent });
    const lookUp = vi.fn(() => ({
      success: false as const,
      payload: { code: 'veskar/websocket_error_message', error },
    }));
    const state = createState({ wallet: { accounts: [account] } });
    const { dispatch, toasts } = createTestStore({ blockchainGetTransactions: lookUp }, { state });
    // The listed row has the id of the second payment, so followPayments skips that one where it
    // is recent, and just the old one is looked up.
    const info = {
      misc: { sequence },
      history: { transactions: [{ ...next.tx, blockTime }] },
    } as Partial<AccountInfo>;
    // The list of lost payments is empty, so a toast can only come from settlePayment.
    dispatch(followPayments(account, info as AccountInfo, []));
    await vi.waitFor(() => expect(lookUp).toHaveBeenCalled());
    // The lookup has merely been called by now. A timer turn lets the promises behind it finish,
    // without which the cases that expect no toast would pass too early.
    await new Promise((resolve) => setTimeout(resolve));
    expect(toasts.map(({ entry }) => entry.type)).toEqual(told);
  },
);

const refuse = (error: string) => ({
  success: false as const,
  payload: { code: 'veskar/websocket_error_message', error },
});
/**
 * Matches LACKS_COINS, so the payment can end, unless it spends the change of another recent one.
 */
const spent = { error: 'bad-txns-inputs-missingorspent' };
/**
 * Doesn't match LACKS_COINS, so the payment stays and allowBump marks it as replaceable. The
 * assertion on rbf below compares with this very object, so the table must use the constant and
 * not a copy.
 */
const lowFee = { error: 'mempool min fee not met' };

// The column found is what the lookup gives: false for an unknown id, an empty object for a
// transaction without a block, and a block height for a mined one. An answer without an error
// means that the push succeeds, which for Bitcoin leaves the payment waiting.
test.each<
  [string, RecentPayment['isTaken'], answer: object, found: object | false, told: string[], left: number]
>([
  ['is taken again goes on waiting', true, {}, false, [], 1],
  ['is refused for its fee may still be mined', true, lowFee, false, [], 1],
  ['has lost its coins never will be', true, spent, false, ['tx-lost'], 0],
  ['is mined already is no news', true, spent, { blockHeight: 5 }, [], 0],
  ['a server has but does not list goes on waiting', true, { error: 'txn-already-in-mempool' }, {}, [], 1],
  ['no server has ever had is not sent late', undefined, {}, false, ['tx-lost'], 0],
])('an old bitcoin payment that %s', async (_, isTaken, answer, found, told, left) => {
  // An hour is past the ten minutes, so followPayments settles it instead of merely pushing it
  // again.
  const payment = { ...old, sequence: undefined, sentAt: Date.now() - 3_600_000, isTaken };
  const account = createAccount({ recent: [payment] });
  const push = vi.fn(() => ('error' in answer ? refuse(String(answer.error)) : success({ txid: 'old' })));
  const answers = {
    pushTransaction: push,
    blockchainGetTransactions: () =>
      found ? success([{ type: 'tallymoor', tx: found }]) : refuse('not found'),
  };
  // The rate is there to be kept: allowBump builds the row anew from the payment and must spread
  // the old row under it, or the rate would vanish.
  const transactions = { [account.key]: [{ ...toWalletTransaction(tx, account), rates: { usd: 1 } }] };
  const state = createState({ wallet: { accounts: [account], transactions: { transactions } } });
  const { dispatch, getState, toasts } = createTestStore(answers, { state });
  dispatch(followPayments(account, { history: {} } as AccountInfo, []));
  await new Promise((resolve) => setTimeout(resolve));
  expect(toasts.map(({ entry }) => entry.type)).toEqual(told);
  // Where it forbids its replacement, nothing else would lead on.
  const [row] = getState().wallet.transactions.transactions[account.key]!;
  // The right side yields true for the low fee and undefined for the other answers, as a payment
  // that was not refused for its fee keeps its rbf unset.
  expect([row!.rbf, row!.rates]).toEqual([answer === lowFee || undefined, { usd: 1 }]);
  expect(getState().wallet.accounts[0]!.recent).toHaveLength(left);
  // What no server has ever had is not offered after its ten minutes, so the last case must end
  // without a push.
  expect(push).toHaveBeenCalledTimes(isTaken ? 1 : 0);
});

// The words already known match IS_KNOWN, so the payment is kept although the lookup fails. The
// lookup comes first, however, so a block found there removes the payment without a toast.
test.each<[string, error: string, mined: object | false, told: string[], left: number]>([
  ['a node has already goes on waiting', 'already known', false, [], 1],
  ['a node has already, in a block, is no news', 'already known', { blockHeight: 5 }, [], 0],
  ['is refused for its price is lost', 'transaction underpriced', false, ['tx-lost'], 0],
])('an old Ethereum payment that %s', async (_, error, mined, told, left) => {
  // The account info passed below has no misc, so there is no server nonce to compare with 5:
  // isBehindGap gives false, and the payment is offered at once.
  const ethereumSpecific = { status: -1, nonce: 5, gasLimit: 21_000 };
  const payment = { ...old, tx: { ...tx, ethereumSpecific }, sequence: undefined, isTaken: true as const };
  const sentAt = Date.now() - 3_600_000;
  const account = createAccount({ networkType: 'ethereum', symbol: 'eth', recent: [{ ...payment, sentAt }] });
  const answers = {
    pushTransaction: () => refuse(error),
    blockchainGetTransactions: () =>
      mined ? success([{ type: 'tallymoor', tx: mined }]) : refuse('not found'),
  };
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState, toasts } = createTestStore(answers, { state });
  const onEnd = vi.fn();
  dispatch(followPayments(account, { history: {} } as AccountInfo, [], onEnd));
  // Called only when settlePayment returns true, so all three outcomes, kept, mined and lost, have
  // to ask for another look at the account.
  await vi.waitFor(() => expect(onEnd).toHaveBeenCalled());
  expect(toasts.map(({ entry }) => entry.type)).toEqual(told);
  // Counting only unexpired payments shows that markTaken has restarted the ten minutes of the one
  // that is kept, and not just left it in the list.
  expect(getState().wallet.accounts[0]!.recent!.filter((payment) => !isExpired(payment))).toHaveLength(left);
});

// The stored transaction has a block height, so settlePayment stops at its isTxPending check, just
// before it would end the payment.
test('a payment that a block holds is not told as lost by a server that is hours behind', async () => {
  const mined = { ...tx, blockHeight: 5 };
  const payment = { ...old, tx: mined, sequence: undefined, isTaken: true as const };
  const account = createAccount({ recent: [payment] });
  const lookUp = vi.fn(() => refuse('not found'));
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState, toasts } = createTestStore({ blockchainGetTransactions: lookUp }, { state });
  dispatch(followPayments(account, { history: {} } as AccountInfo, []));
  await vi.waitFor(() => expect(lookUp).toHaveBeenCalled());
  await new Promise((resolve) => setTimeout(resolve));
  expect(toasts).toEqual([]);
  expect(getState().wallet.accounts[0]!.recent).toEqual([payment]);
});

test.each<[true | undefined]>([[true], [undefined]])(
  'a payment whose bump meets the question for it is not told as lost',
  async (isLeaving) => {
    // The payment and its bump spend the same output, so isRival can pair them.
    const details = {
      ...tx.details,
      vin: [{ n: 0, txid: 'coin', vout: 0 }],
    } as AccountTransaction['details'];
    const payment = { ...old, tx: { ...tx, details }, sequence: undefined };
    const bump = { ...payment, tx: { ...payment.tx, txid: 'bump' }, sentAt: Date.now(), isLeaving };
    // Two moments of a bump: it is still leaving beside its original, or it has already taken the
    // original's place. In the second the original is gone from the list, which alone forbids
    // telling of its loss.
    const recent = isLeaving ? [payment, bump] : [bump];
    const account = createAccount({ recent: [payment] });
    const state = createState({ wallet: { accounts: [account] } });
    const answers = {
      blockchainGetTransactions: () => {
        // Changes the list while the lookup is under way. settlePayment must therefore read the
        // recent payments from the state after its await, not from the account it was given. The
        // store is created further down, but this runs only once it exists.
        dispatch(changeRecentPayments(account, () => recent));
        return {
          success: false as const,
          payload: { code: 'veskar/websocket_error_message', error: 'not found' },
        };
      },
    };
    const { dispatch, getState, toasts } = createTestStore(answers, { state });
    dispatch(followPayments(account, { history: {} } as AccountInfo, []));
    await vi.waitFor(() => expect(getState().wallet.accounts[0]!.recent).toEqual(recent));
    await new Promise((resolve) => setTimeout(resolve));
    expect(toasts).toEqual([]);
  },
);

// Both are expired, neither is leaving and neither was ever taken, so isInPlace holds for neither.
// Otherwise each would shield the other, and both would stay forever.
test('a payment and its bump that the last run left side by side both end', async () => {
  const vin = [{ n: 0, txid: 'coin', vout: 0 }];
  const details = { ...tx.details, vin } as AccountTransaction['details'];
  const payment = { ...old, tx: { ...tx, details }, sequence: undefined };
  const account = createAccount({ recent: [payment, { ...payment, tx: { ...payment.tx, txid: 'bump' } }] });
  const missing = { code: 'veskar/websocket_error_message', error: 'not found' };
  const answers = { blockchainGetTransactions: () => ({ success: false as const, payload: missing }) };
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState } = createTestStore(answers, { state });
  dispatch(followPayments(account, { history: {} } as AccountInfo, []));
  await vi.waitFor(() => expect(getState().wallet.accounts[0]!.recent).toEqual([]));
});

test("a lost payment's draft is back in its own wallet, whichever wallet of the seed has missed it", async () => {
  const values = { outputs: [] };
  const payment = { ...old, sentAt: Date.now() };
  const sender = createAccount({ recent: [{ ...payment, draft: values }] });
  // The same account in another wallet of the seed. Its copy of the payment has no draft, so the
  // draft has to be found in the sender's copy.
  const twin = { ...sender, deviceState: 'again', key: 'again', recent: [payment] };
  const state = createState({ wallet: { accounts: [sender, twin] } });
  const { dispatch, getState } = createTestStore({}, { state });
  // The payment comes in as already lost, so it is ended at once and the loop skips it. No backend
  // answer is needed, and the assertions can follow without waiting.
  dispatch(followPayments(twin, { history: {} } as AccountInfo, [{ payment }]));
  expect(getState().wallet.accounts.flatMap(({ recent }) => recent)).toEqual([]);
  expect(getState().wallet.send.drafts).toEqual({ [sender.key]: values });
});

test('a bump that a crash has cut off is not told as lost while its original may still be mined', async () => {
  const vin = [{ n: 0, txid: 'coin', vout: 0 }];
  const details = { ...tx.details, vin } as AccountTransaction['details'];
  const original = { ...old, tx: { ...tx, details }, sequence: undefined, sentAt: Date.now() - 3_600_000 };
  const bump = { ...original, tx: { ...original.tx, txid: 'bump' } };
  // Only the original was taken. It is refused for its fee and goes on waiting, while the untaken
  // bump is spared because isInPlace accepts an original that can still be offered.
  const recent = [{ ...original, isTaken: true as const }, bump];
  const account = createAccount({ recent });
  const lookUp = vi.fn(() => refuse('not found'));
  const answers = { blockchainGetTransactions: lookUp, pushTransaction: () => refuse(lowFee.error) };
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState, toasts } = createTestStore(answers, { state });
  dispatch(followPayments(account, { history: {} } as AccountInfo, []));
  // One lookup for each of the two payments, so both have been through settlePayment.
  await vi.waitFor(() => expect(lookUp).toHaveBeenCalledTimes(2));
  await new Promise((resolve) => setTimeout(resolve));
  expect(getState().wallet.accounts[0]!.recent).toHaveLength(2);
  expect(toasts).toEqual([]);
});

test.each([true, false])(
  'once a payment is settled, the list shows it no longer (found: %s)',
  async (isFound) => {
    const payment = { ...old, sequence: undefined, sentAt: Date.now() - 3_600_000, isTaken: true as const };
    const account = createAccount({ recent: [payment] });
    const { descriptor, balance, availableBalance } = account;
    const history = { total: 1, unconfirmed: 0, transactions: [{ ...tx, txid: 'newer', blockHeight: 5 }] };
    const answers = {
      getAccountInfo: () => success({ descriptor, balance, availableBalance, empty: false, history }),
      pushTransaction: () => refuse(spent.error),
      blockchainGetTransactions: () =>
        isFound ? success([{ type: 'tallymoor', tx: { blockHeight: 5 } }]) : refuse('not found'),
    };
    const state = createState({ wallet: { accounts: [account] } });
    const { dispatch, getState } = createTestStore(answers, { state });
    await dispatch(refreshAccount(account));
    const list = () => getState().wallet.transactions.transactions[account.key]!.map((row) => row!.txid);
    // Settling goes on after the refresh has resolved, so the old row is still shown here. The
    // test dispatches no second refresh: the row has to go by itself.
    expect(list()).toEqual(['old', 'newer']);
    await vi.waitFor(() => expect(list()).toEqual(['newer']));
  },
);

test('the ten minutes of a payment begin when a server first takes it', async () => {
  // Ten seconds short of ten minutes, so it goes through pushAgain, whose success marks it as
  // taken and moves sentAt to now.
  const payment = { ...old, sequence: undefined, sentAt: Date.now() - 590_000 };
  const account = createAccount({ recent: [payment] });
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState } = createTestStore({ pushTransaction: () => success({}) }, { state });
  dispatch(followPayments(account, { history: {} } as AccountInfo, []));
  const getPayment = () => getState().wallet.accounts[0]!.recent![0]!;
  await vi.waitFor(() => expect(getPayment().isTaken).toBe(true));
  expect(getPayment().sentAt).toBeGreaterThan(payment.sentAt);
});

test.each(['recent', 'lost'] as const)(
  'a %s payment that has lost its number is lost, though a server goes on listing it',
  async (place) => {
    const ethereumSpecific = { status: -1, nonce: 5, gasLimit: 21_000 };
    const vin = [{ n: 0, addresses: ['0xa'] }];
    const listed = { ...tx, details: { ...tx.details, vin }, ethereumSpecific } as AccountTransaction;
    const payment = { ...old, tx: listed, sequence: undefined, isTaken: true as const };
    // The computed key comes last, so for the recent case it overrides the empty list. The
    // server's nonce of 6 means that number 5 is used up.
    const account = createAccount({
      symbol: 'eth',
      networkType: 'ethereum',
      descriptor: '0xa',
      misc: { nonce: '6' },
      recent: [],
      [place]: [payment],
    });
    const { descriptor, balance, availableBalance, misc } = account;
    // Both rows have nonce 5, but only the other one is in a block, so the listed payment can't be
    // mined any more.
    const transactions = [listed, { ...listed, txid: 'other', blockHeight: 5 }];
    const history = { total: 1, unconfirmed: 1, transactions };
    const answer = { descriptor, balance, availableBalance, misc, empty: false, history };
    const state = createState({ wallet: { accounts: [account] } });
    const { dispatch, getState } = createTestStore({ getAccountInfo: () => success(answer) }, { state });
    await dispatch(refreshAccount(account));
    expect(getState().wallet.accounts).toMatchObject([{ recent: [], lost: [payment] }]);
  },
);

describe('Ethereum payments that servers have dropped for their price', () => {
  const HOUR = 3_600_000;
  const vin = [{ n: 0, addresses: ['0xa'] }];
  // Costs 100 and a fee of 1. A payment that still counts thus lowers the free balance from 1000
  // to 899, and its id is its number as text.
  const pay = (nonce: number, age: number): RecentPayment => {
    const ethereumSpecific = { status: -1, nonce, gasLimit: 21_000 };
    const details = { ...tx.details, vin };
    const sent = { ...tx, txid: `${nonce}`, amount: '100', fee: '1', details, ethereumSpecific };
    return { tx: sent as AccountTransaction, hex: `${nonce}`, isTaken: true, sentAt: Date.now() - age };
  };
  const open = (recent: RecentPayment[], listed: AccountTransaction[] = [], nonce = '5') => {
    const base = { descriptor: '0xa', misc: { nonce }, balance: '1000', availableBalance: '1000' };
    const account = createAccount({ symbol: 'eth', networkType: 'ethereum', ...base, recent });
    // The server's answer holds this same object, and it is handed back to the test, which can
    // change what the next refresh lists.
    const history = { total: 0, unconfirmed: listed.length, transactions: listed };
    const push = vi.fn(() => refuse('transaction underpriced'));
    const answers = {
      getAccountInfo: () => success({ ...base, empty: false, history }),
      blockchainGetTransactions: () => refuse('not found'),
      pushTransaction: push,
    };
    const state = createState({ wallet: { accounts: [account] } });
    const { dispatch, getState, toasts } = createTestStore(answers, { state });
    // The first refresh starts the settling, the timer turn lets it finish, and the second refresh
    // brings balance and rows in line with the result.
    const look = async () => {
      await dispatch(refreshAccount(account));
      await new Promise((resolve) => setTimeout(resolve));
      await dispatch(refreshAccount(account));
      const [now] = getState().wallet.accounts;
      return {
        lost: toasts.map(({ entry }) => 'txid' in entry && entry.txid),
        free: now!.availableBalance,
        next: getNextNonce(nonce, getState().wallet.transactions.transactions[now!.key] ?? [], now!.recent),
      };
    };
    return { look, push, history };
  };

  // Either way the payment ends as lost and frees its 101 and number 5. Age decides only whether
  // it is offered first, since a late push could be mined beside a second payment by the user.
  test.each([
    ['two hours ago is offered once more', 2 * HOUR, 1],
    ['a day ago is not: its user may be about to pay again', 24 * HOUR, 0],
  ])('one that was sent %s', async (_, age, pushes) => {
    const { look, push } = open([pay(5, age)]);
    expect(await look()).toEqual({ lost: ['5'], free: '1000', next: 5 });
    expect(push).toHaveBeenCalledTimes(pushes);
  });

  test('one that was sent a day ago, and listed until now, is offered', async () => {
    const payment = pay(5, 24 * HOUR);
    const { look, push, history } = open([payment], [payment.tx]);
    await look();
    // While it was listed, followPayments left it alone. Only from here on is it settled, and
    // unlike the other payment of that age it is offered, because a server had it until now.
    history.transactions = [];
    expect(await look()).toEqual({ lost: ['5'], free: '1000', next: 5 });
    expect(push).toHaveBeenCalled();
  });

  test('one whose number the server counts, though it lists nothing, is kept: the next payment would be another', async () => {
    // The server's nonce of 6 is above 5, so isCounted has it pushed in spite of its age. The
    // answer then matches IS_KNOWN and keeps it: 1000 less 101 is 899, and the next number is 6.
    const { look, push } = open([pay(5, 24 * HOUR)], [], '6');
    push.mockReturnValue(refuse('already known'));
    expect(await look()).toEqual({ lost: [], free: '899', next: 6 });
  });

  test('the second of two counts for three hours: whoever paid it again would take the number of the first', async () => {
    // With the first one lost, number 5 is free, and 5 is below 6, so isBehindGap holds the second
    // one back. Its 101 stay reserved, and the next payment would take 5.
    const { look } = open([pay(5, HOUR), pay(6, HOUR)]);
    expect(await look()).toEqual({ lost: ['5'], free: '899', next: 5 });
    // Read before the clock is replaced, as the mock would otherwise call itself without end. One
    // hour of age and two more make the three.
    const now = Date.now();
    vi.spyOn(Date, 'now').mockImplementation(() => now + 2 * HOUR);
    // Registered as a hook, so the real clock returns even if the assertion below fails.
    onTestFinished(() => void vi.restoreAllMocks());
    expect(await look()).toEqual({ lost: ['5', '6'], free: '1000', next: 5 });
  });

  test('nor is a bump of it that a crash has cut off told as lost', async () => {
    const original = pay(6, HOUR);
    // No server has taken the bump, and its original can still be offered, so it counts as in
    // place and the bump is not ended. Only one of the two is reserved: 899, not 798.
    const bump = { ...original, tx: { ...original.tx, txid: 'bump' }, isTaken: undefined };
    expect(await open([original, bump]).look()).toEqual({ lost: [], free: '899', next: 5 });
  });

  test('once the first number is taken again, the second payment is lost, and its number is the next', async () => {
    // The listed payment takes number 5 under another id, which closes the gap: the next number is
    // 6, no longer below 6. The second payment is then offered, refused and lost, and the 101
    // missing from the balance belong to the listed one.
    const { look } = open([pay(6, HOUR)], [{ ...pay(5, 0).tx, txid: 'again' }]);
    expect(await look()).toEqual({ lost: ['6'], free: '899', next: 6 });
  });
});
