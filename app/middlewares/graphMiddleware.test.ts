import { expect, test } from 'vitest';
import { updateGraphData } from '../actions/wallet/graphActions.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore, success } from '../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../testing/records.ts';

const account = createAccount();
const confirmed = [createTransaction({ blockHeight: 5 })];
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
  await dispatch(updateGraphData([account]));
  await dispatch({ ...action, account });
  const loads = calls.filter(({ method }) => method === 'blockchainGetAccountBalanceHistory');
  expect(loads).toHaveLength(isRenewed ? 2 : 1);
});
