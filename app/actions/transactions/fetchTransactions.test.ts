/*
 * Loads histories page by page and at once, and checks that the stored list has each transaction
 * once and in its place. Most tests run a wallet on a simulated chain, where a payment's amount in
 * whole coins serves as its name, so that a page reads as a row of numbers. Others answer
 * getAccountInfo by hand, to play servers that miscount or lag behind. Bitcoin pages are asked for
 * by number and can come in any order, while XRP pages hang on the account's marker and have to be
 * read in turn.
 */
import { SCENE_ACCOUNTS } from '@orvel/simulator';
import { expect, onTestFinished, test } from 'vitest';
import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { getPageCount, getTransactionPage } from '../../utils/transaction/transactionPages.ts';
import { updateAccount } from '../account/accountActions.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { fetchTransactions } from './fetchTransactions.ts';

const COINS = {
  btc: [SCENE_ACCOUNTS.everyday.descriptor, 8],
  xrp: [SCENE_ACCOUNTS.xrp.descriptor, 6],
} as const;
type Coin = keyof typeof COINS;

/** Payments of so many whole coins, by which a row is known; the last is the newest. */
const addPayments = (wallet: StartedWallet, coin: Coin, first: number, last: number, isPending = false) => {
  const [to, decimals] = COINS[coin];
  // The chain takes the transfers oldest first. The payment with the number n is 200 - n hours
  // old, so 100 is newer than 31, and a number has to stay below 200 to lie in the past.
  const transfers = countDown(last, first)
    .reverse()
    .map((number) => ({
      to,
      amount: String(number * 10 ** decimals),
      time: isPending ? undefined : Math.floor(Date.now() / 1000) - (200 - number) * 3600,
    }));
  return wallet.world.chain.control(coin, 'past', transfers);
};

/**
 * Both ends are included: from 5 to 3 gives 5, 4, 3.
 */
const countDown = (from: number, to: number) => Array.from({ length: from - to + 1 }, (_, i) => from - i);

/** An account with the 70 payments 31 to 100. */
const start = async (coin: Coin) => {
  const wallet = await startWallet({ networks: [coin] });
  onTestFinished(wallet.stop);
  await addPayments(wallet, coin, 31, 100);
  if (coin === 'btc') await addPayments(wallet, coin, 150, 150, true);
  await wallet.discover();
  await wallet.dispatch(refreshAccount(wallet.account(coin), { mayBeReorganized: true }));
  // Emptied in place, since the object returned below shares this array. What it holds later was
  // asked by the test itself.
  wallet.calls.length = 0;
  // Pages hold on to the record that they were opened with.
  const opened = wallet.account(coin);
  return {
    ...wallet,
    load: (page: number) => wallet.dispatch(fetchTransactions(opened, page, 25)),
    loadAll: () => wallet.dispatch(fetchTransactions(opened, 2, 25, true, true)),
    page: (page: number) =>
      getTransactionPage(wallet.transactions(coin), page).map(({ amount }) => Number(amount)),
  };
};

/**
 * Tells what was really asked of the server; a page that is stored adds nothing here.
 */
const getRequests = ({ calls }: StartedWallet, coin: NetworkSymbol) =>
  calls.filter(({ method, params }) => method === 'getAccountInfo' && params.coin === coin);

test.each([
  [2, 3],
  [3, 2],
])('behind a pending payment, pages %i and %i show every transaction once', async (...order) => {
  const wallet = await start('btc');
  // Just the first two loads ask the server. The repeated ones find their page stored, and page 4
  // would start at place 75, behind the 70 confirmed transactions.
  for (const page of [...order, ...order, 4]) await wallet.load(page);
  // The pending payment stands in front without taking a place, so the first page has 26 rows and
  // the others still start at the confirmed places 25 and 50.
  expect([1, 2, 3].map(wallet.page)).toEqual([
    [150, ...countDown(100, 76)],
    countDown(75, 51),
    countDown(50, 31),
  ]);
  expect(getPageCount(wallet.account('btc'))).toBe(3);
  await wallet.loadAll();
  expect(getRequests(wallet, 'btc').map(({ params }) => params.page)).toEqual(order);
  expect(wallet.getState().wallet.transactions.isLoading).toBe(false);
});

test('a page that shows the chain to have moved is put in its new place', async () => {
  const wallet = await start('btc');
  await addPayments(wallet, 'btc', 101, 103);
  // The wallet counts 70 transactions and the server now 73, so the places no longer match. The
  // load reads the first page anew and then asks for page 3 again.
  await wallet.load(3);
  expect(wallet.page(1)).toEqual([150, ...countDown(103, 79)]);
  // With three more in front, the 53 to 31 are left for page 3, which makes 23 rows. Page 2 is
  // loaded separately below.
  expect(wallet.page(3)).toEqual(countDown(53, 31));
  await wallet.load(2);
  expect(wallet.page(2)).toEqual(countDown(78, 54));
});

test('the pages of an XRP account follow each other, also after new payments', async () => {
  const wallet = await start('xrp');
  await wallet.load(2);
  await addPayments(wallet, 'xrp', 101, 103);
  await wallet.dispatch(refreshAccount(wallet.account('xrp')));
  await wallet.load(3);
  expect([1, 2, 3].map(wallet.page)).toEqual([countDown(103, 79), countDown(78, 54), countDown(53, 31)]);
  wallet.calls.length = 0;
  await wallet.loadAll();
  // The end of the history has been reached and no marker is left, so there is nothing to read on
  // from.
  expect(wallet.calls).toEqual([]);
});

test('an XRP list goes on behind a gap that its first page has closed', async () => {
  const wallet = await start('xrp');
  await addPayments(wallet, 'xrp', 101, 111);
  await wallet.load(1);
  // As if a server that keeps only the last ledgers had told of the newest two.
  const account = wallet.account('xrp');
  // The list starts with 111, so the places 2 to 10 are the payments 109 to 101. Without them, 111
  // and 110 stand in front of 100, with a gap between.
  const txs = wallet.transactions('xrp').slice(2, 11);
  wallet.dispatch({ type: '@transaction/remove', account, txs });
  // Points the marker at the gap. The next load of the first page fills the gap but leaves the
  // marker in front of rows that are stored, and these must not be added twice when reading on.
  wallet.dispatch(updateAccount({ ...account, marker: { ledger: txs[0]!.blockHeight! } } as Account));
  await wallet.load(1);
  await wallet.loadAll();
  expect(wallet.transactions('xrp').map(({ amount }) => Number(amount))).toEqual(countDown(111, 31));
});

test.each(['btc', 'xrp'] as const)(
  'a full load of %s that fails says so, and can be repeated',
  async (coin) => {
    const wallet = await start(coin);
    const method = coin === 'btc' ? 'getAccountInfo' : 'account_tx';
    // Two faults for two loads: the page below uses up the first and the full load the second, as
    // a load stops at its first error. The repeated full load then gets through.
    await wallet.world.chain.control(coin, 'fault', { fault: 'error', method, times: 2 });
    // A single page doesn't reject; its error is found in the state.
    await wallet.load(2);
    expect(wallet.getState().wallet.transactions).toMatchObject({
      isLoading: false,
      error: expect.any(String),
    });
    await expect(wallet.loadAll()).rejects.toThrow('The server has a fault');
    await wallet.loadAll();
    expect(wallet.page(3)).toEqual(countDown(50, 31));
    // A full load runs without the loading state and reports no success there, so an ordinary load
    // has to clear the error.
    await wallet.load(1);
    expect(wallet.getState().wallet.transactions.error).toBeNull();
  },
);

/**
 * Newest first, with the number as both txid and block height, so that a row's height tells its
 * place.
 */
const createRows = (count: number) =>
  countDown(count, 1).map((number) => createTransaction({ txid: `${number}`, blockHeight: number }));

/** The pages of a server that has these transactions, and may count others. */
const answerWith =
  (account: Account, rows: WalletTransaction[], total = rows.length) =>
  ({ page = 1, pageSize = 25 }) => {
    const pages = Math.ceil(rows.length / pageSize);
    // A page behind the last one gets the last one again, under its real index. With 30 rows, page
    // 3 of 25 is answered with page 2.
    const index = Math.min(page, pages);
    const transactions = rows.slice((index - 1) * pageSize, index * pageSize);
    const history = { total, unconfirmed: 0, transactions };
    return success({ ...account, history, page: { index, size: pageSize, total: pages } });
  };

// At 31 for 30, place 30 stays empty on the server's last page and fewer than 25 are missing, so
// this passes for a miscount. At 70 for 25, place 25 stays empty with 45 missing; after 5 repeated
// attempts the load gives up with an error.
test.each([
  ['one more than there are', 30, 31, 30],
  ['one more than a full page', 25, 26, 25],
  ['far more than there are', 25, 70, undefined],
])('a server counts %s', async (_, real, total, loaded) => {
  const account = createAccount({ history: { total, unconfirmed: 0 } });
  const { dispatch, getState } = createTestStore(
    { getAccountInfo: answerWith(account, createRows(real), total) },
    { state: createState({ wallet: { accounts: [account] } }) },
  );
  const load = dispatch(fetchTransactions(account, 1, 25, true, true));
  if (!loaded) return expect(load).rejects.toThrow('not sent all');
  await load;
  expect(getState().wallet.transactions.transactions[account.key]).toHaveLength(loaded);
});

// The wallet has the payments 70 to 46 and the server lacks the newest `lag` of them. Its pages
// are then shifted: with a lag of 2, place 50 is on its page floor((50 - 2) / 25) + 1 = 2, not 3.
// The stored block height is 68 in each row, so the lag has to come from the totals: 70 - 68 = 2,
// 70 - 69 = 1 or none.
test.each([
  ['is some blocks behind', 2, 'page by page', false],
  ['is some blocks behind', 2, 'at once', true],
  ['has caught up halfway', 1, 'page by page', false],
  ['has caught up without a word', 0, 'page by page', false],
])('a server that %s (%i payments) has the older ones, %s', async (_, lag, _order, isRecursive) => {
  const rows = createRows(70);
  const account = createAccount({ history: { total: 70, unconfirmed: 0 } });
  const { dispatch, getState } = createTestStore(
    { getAccountInfo: answerWith(account, rows.slice(lag)) },
    {
      state: createState({
        wallet: {
          accounts: [account],
          transactions: { transactions: { [account.key]: rows.slice(0, 25) } },
          blockchain: { btc: { blockHeight: 68 } },
        },
      }),
    },
  );
  // Page 3 goes first, so that its rows have to find their places while page 2 is still a hole.
  for (const page of isRecursive ? [1] : [3, 2])
    await dispatch(fetchTransactions(account, page, 25, true, isRecursive));
  const { transactions, error } = getState().wallet.transactions;
  expect(error).toBeNull();
  expect(transactions[account.key]!.map(({ blockHeight }) => blockHeight)).toEqual(countDown(70, 1));
});

test('answers for an account that was removed meanwhile change nothing', async () => {
  const wallet = await start('btc');
  await wallet.world.chain.control('btc', 'fault', { fault: 'delay', ms: 100, times: 3 });
  const account = wallet.account('btc');
  const late = [wallet.load(2), wallet.dispatch(refreshAccount(account))];
  // The account may be removed only once a request is out, or there would be no late answer to
  // ignore.
  await wallet.until(() => getRequests(wallet, 'btc').length);
  wallet.dispatch({ type: '@account/remove', payload: [account] });
  await Promise.all(late);
  const { accounts, transactions } = wallet.getState().wallet;
  expect(accounts.map(({ key }) => key)).not.toContain(account.key);
  // The load still ends without an error, so isLoading doesn't stay on for an account that is
  // gone.
  expect(transactions).toEqual({ transactions: {}, isLoading: false, error: null });
});

test('10,000 transactions open with their first page, and load without unspent outputs or updates', async () => {
  const wallet = await startWallet({ scene: 'large' });
  onTestFinished(wallet.stop);
  await wallet.discover();
  expect(wallet.transactions('btc')).toHaveLength(25);

  const account = wallet.account('btc');
  wallet.calls.length = 0;
  await wallet.dispatch(fetchTransactions(account, 2, 25, true, true));
  expect(new Set(wallet.transactions('btc').map(({ txid }) => txid)).size).toBe(10_000);
  // A full load asks for 500 at a time, and 10,000 / 500 = 20. Its first request is for page 1
  // again, since place 25 lies within the first 500.
  expect(getRequests(wallet, 'btc').map(({ params }) => params.skipUtxo)).toEqual(Array(20).fill(true));
  // The same object, not an equal one: pages loaded by number add transactions and leave the
  // account's record alone.
  expect(wallet.account('btc')).toBe(account);
});
