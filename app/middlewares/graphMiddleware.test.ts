/*
 * Counts the balance history calls that reach a faked connect, to tell which actions make the
 * middleware load a graph. The cases cover changed transactions, a backend that connects, and a
 * load that fails again and again.
 */
import { expect, test } from 'vitest';
import { updateGraphData } from '../actions/wallet/graphActions.ts';
import type { GraphData } from '../state/wallet/GraphState.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore, success } from '../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../testing/records.ts';
import { getTimeZone } from '../utils/date/dates.ts';

const account = createAccount();
const confirmed = [createTransaction({ blockHeight: 5 })];
/**
 * A block height of 0 makes a payment pending, and a change made up of pending payments alone
 * loads nothing.
 */
const pending = [createTransaction({ blockHeight: 0 })];

test.each([
  ['a confirmed payment', true, { type: '@transaction/add', transactions: confirmed }],
  ['a payment that has lost its block', true, { type: '@transaction/remove', txs: confirmed }],
  ['an older page', false, { type: '@transaction/add', transactions: confirmed, page: 2 }],
  ['a pending payment', false, { type: '@transaction/add', transactions: pending }],
  ['a replaced pending payment', false, { type: '@transaction/remove', txs: pending }],
] as const)('%s renews the graph of a wallet that is not selected: %s', async (_, isRenewed, action) => {
  const { dispatch, calls } = createTestStore(
    { blockchainGetAccountBalanceHistory: () => success([]) },
    { state: createState({ wallet: { accounts: [account] } }) },
  );
  // The graph entry that this leaves is what lets the next action reload, as no discovery is set
  // up here. It is also the first of the two loads expected below.
  await dispatch(updateGraphData([account]));
  await dispatch({ ...action, account });
  const loads = calls.filter(({ method }) => method === 'blockchainGetAccountBalanceHistory');
  expect(loads).toHaveLength(isRenewed ? 2 : 1);
});

test('a backend that connects gives the histories that are missing, failed, or of another time zone', async () => {
  const timeZone = getTimeZone();
  // The keys serve as account descriptors, and the values override a finished entry without error.
  // The loading entry has no time zone but is still skipped, because its load is under way.
  const entries: Record<string, Partial<GraphData>> = {
    whole: { timeZone },
    loading: { isLoading: true },
    failed: { timeZone, error: true },
    moved: { timeZone: 'Antarctica/Troll' },
  };
  const accounts = [...Object.keys(entries), 'missing'].map((descriptor) => createAccount({ descriptor }));
  const data = accounts.flatMap((account) => {
    const entry = entries[account.descriptor];
    return entry ? [{ account, data: [], isLoading: false, error: false, ...entry }] : [];
  });
  // Litecoin's backend doesn't connect below. Ripple's does, yet its account is expected to load
  // no history.
  const others = [
    createAccount({ descriptor: 'litecoin', symbol: 'ltc' }),
    createAccount({ descriptor: 'ripple', symbol: 'xrp', networkType: 'ripple' }),
  ];
  const { dispatch, calls } = createTestStore(
    {},
    { state: createState({ wallet: { accounts: [...accounts, ...others], graph: { data } } }) },
  );
  // The payload is in capitals, and the middleware lowers it to match the symbols of the accounts.
  for (const payload of ['BTC', 'XRP']) dispatch({ type: '@blockchain/connected', payload });
  // Nothing is awaited before this, so the loads must have begun within the dispatch itself.
  const loads = calls.filter(({ method }) => method === 'blockchainGetAccountBalanceHistory');
  expect(loads.map(({ params }) => (params as { descriptor: string }).descriptor)).toEqual([
    'failed',
    'moved',
    'missing',
  ]);
});

test('a history that fails whenever its backend connects is left to the user after the third time', async () => {
  const { dispatch, getState, calls } = createTestStore(
    {},
    { state: createState({ wallet: { accounts: [account] } }) },
  );
  const countLoads = () =>
    calls.filter(({ method }) => method === 'blockchainGetAccountBalanceHistory').length;
  const connect = () => dispatch({ type: '@blockchain/connected', payload: 'BTC' });
  // These are the total loads after each connect. With 0, 1 and 2 failures the account is below
  // the limit of 3 and is tried again; at the fourth connect it has 3 and is passed over.
  for (const loads of [1, 2, 3, 3]) {
    connect();
    await expect.poll(countLoads).toBe(loads);
    // A failure counts only once its load has ended, so the next connect has to wait for that.
    await expect.poll(() => getState().wallet.graph.isLoading).toBe(false);
  }
  // A direct update doesn't ask for the number of failures, so it makes the fourth call.
  await dispatch(updateGraphData([account]));
  expect(countLoads()).toBe(4);
});
