/*
 * Measures how long the store and its selectors take with 10,000 transactions in one account, and
 * fails if a step needs a frame or more. The account is filled with a single dispatch, then each
 * step runs 21 times against the same store, so later steps also work on what earlier ones have
 * added.
 */
import { expect, test } from 'vitest';
import { createTestStore } from '../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../testing/records.ts';
import { getAccountTransactions } from '../utils/account/getAccountTransactions.ts';
import { groupTransactionsByDay } from '../utils/transaction/groupTransactionsByDay.ts';

/**
 * In milliseconds, about 16.7 at 60 frames a second.
 */
const FRAME = 1000 / 60;
const COUNT = 10_000;
const PAGE = 25;

const account = createAccount({ history: { total: COUNT } });

/** Of real length, as comparing them takes its time. */
const getTxid = (index: number) => index.toString(16).padStart(64, '0');

/**
 * Pages count from 1, so page 2 holds the indexes 25 to 49. Height and time fall as the index
 * rises, which puts the newest transaction first.
 */
const createPage = (page: number) =>
  Array.from({ length: PAGE }, (_, i) => {
    const index = (page - 1) * PAGE + i;
    return createTransaction({
      txid: getTxid(index),
      blockHeight: 800_000 - index,
      blockTime: 1_700_000_000 - index * 5000,
    });
  });

const measure = (run: (round: number) => unknown) => {
  const times = Array.from({ length: 21 }, (_, round) => {
    const start = performance.now();
    run(round);
    return performance.now() - start;
  });
  // Without a comparator numbers would be sorted as text. Of 21 sorted times, index 10 is the
  // middle one.
  times.sort((a, b) => a - b);
  return { best: times[0]!, median: times[10]! };
};

test('with 10,000 transactions each step takes less than a frame', () => {
  const { dispatch, getState } = createTestStore();
  dispatch({ type: '@account/create', payload: account });
  const transactions = Array.from({ length: COUNT / PAGE }, (_, i) => createPage(i + 1)).flat();
  dispatch({ type: '@transaction/add', account, transactions, page: 1 });
  const getList = () => getAccountTransactions(getState().wallet.transactions.transactions, account);
  expect(getList()).toHaveLength(COUNT);

  const selection = { status: 'loaded', account } as never;
  // The steps run in this order. Adding goes from page 401 to 421, a new page for each round, so
  // that no round merely repeats known transactions.
  const times = {
    'adding a page': measure((round) =>
      dispatch({
        type: '@transaction/add',
        account,
        transactions: createPage(COUNT / PAGE + 1 + round),
        page: COUNT / PAGE + 1 + round,
      }),
    ),
    'selecting an account': measure(() => {
      // The list is read within the measured time, so that any work put off until reading counts
      // too.
      dispatch({ type: '@account/update-selected-account', payload: selection });
      return getList();
    }),
    'grouping by day': measure(() => groupTransactionsByDay(getList())),
  };
  for (const [step, { best, median }] of Object.entries(times)) {
    console.info(`${COUNT} transactions, ${step}: ${median.toFixed(2)} ms, at best ${best.toFixed(2)}`);
    // The median also tells how busy the machine is.
    expect(best, step).toBeLessThan(FRAME);
  }
});
