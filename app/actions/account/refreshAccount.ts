import type { AccountIdentity } from '../../state/wallet/Account.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { isAccountOutdated } from '../../utils/account/isAccountOutdated.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import type { Thunk } from '../Thunk.ts';
import { enqueue } from './enqueue.ts';
import { loadFirstPage } from './loadFirstPage.ts';

interface Options {
  /** Blocks may have been replaced, which can move payments and leave counts and balance as they were. */
  mayBeReorganized?: boolean;
}

/** Brings an account up to date. A failure is silent: the next block, notification or connect tries again. */
export const refreshAccount = (
  identity: AccountIdentity,
  { mayBeReorganized = false }: Options = {},
): Thunk<Promise<void>> =>
  enqueue(identity, `refresh ${mayBeReorganized}`, async (dispatch, getState, { connect }) => {
    const getAccount = () => findAccount(identity, getState().wallet.accounts);
    if (!getAccount()) return;
    const { symbol: coin, descriptor } = identity;
    const basic = await connect.getAccountInfo({ coin, descriptor, details: 'basic' });

    const account = getAccount();
    if (!basic.success || !account) return;
    const [newest] = getAccountTransactions(getState().wallet.transactions.transactions, account);
    const isInDoubt = isTxPending(newest) || (mayBeReorganized && !!newest);
    if (isInDoubt || isAccountOutdated(account, basic.payload)) await dispatch(loadFirstPage(account));
  });
