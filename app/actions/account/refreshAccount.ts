import type { AccountIdentity } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { isAccountOutdated } from '../../utils/account/isAccountOutdated.ts';
import { isListMissing } from '../../utils/account/isListMissing.ts';
import { findIncoming } from '../../utils/send/findIncoming.ts';
import { isExpired } from '../../utils/send/isExpired.ts';
import { isTxPending, txConfirmations } from '../../utils/transaction/txStatus.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';
import { enqueue } from './enqueue.ts';
import { loadFirstPage } from './loadFirstPage.ts';

interface Options {
  /** Blocks may have been replaced, which can move payments and leave counts and balance as they were. */
  mayBeReorganized?: boolean;
}

/** Confirmations after which a payment hardly ever leaves its block. */
const SETTLED_AFTER = 6;

/** A settled payment is looked at ever more rarely: at 8, 16, 32… confirmations. */
const isDueForCheck = (confirmations: number) =>
  confirmations <= SETTLED_AFTER || Number.isInteger(Math.log2(confirmations));

/** In milliseconds. */
const RECENT_PAUSE = 30_000;

/** The keys of accounts that will be looked at again. */
const getWatched = perStore(() => new Set<string>());

/**
 * Payments that were sent lately are followed even while nobody tells of a block. What a server has had may wait for
 * weeks, and is left to the blocks.
 */
const watchRecentPayments =
  (identity: AccountIdentity): Thunk =>
  (dispatch, getState) => {
    const watched = getWatched(getState);
    const account = findAccount(identity, getState().wallet.accounts);
    const isFollowed = (payment: RecentPayment) => !isExpired(payment) || !payment.isTaken;
    if (!account?.recent?.some(isFollowed) || watched.has(account.key)) return;
    watched.add(account.key);
    setTimeout(() => {
      watched.delete(account.key);
      void dispatch(refreshAccount(identity));
    }, RECENT_PAUSE);
  };

/** Brings an account up to date. A failure is silent: the next block, notification or connect tries again. */
export const refreshAccount = (
  identity: AccountIdentity,
  { mayBeReorganized = false }: Options = {},
): Thunk<Promise<void>> =>
  enqueue(identity, `refresh ${mayBeReorganized}`, async (dispatch, getState, { connect }) => {
    const getAccount = () => findAccount(identity, getState().wallet.accounts);
    const before = getAccount();
    if (!before) return;
    const { symbol: coin, descriptor, networkType } = before;
    const { transactions, blockchain, accounts } = getState().wallet;
    const [newest] = getAccountTransactions(transactions.transactions, before);
    // A longer branch is announced like any next block. Only XRP's ledgers are final at once.
    const mayHaveMoved =
      newest &&
      networkType !== 'ripple' &&
      isDueForCheck(txConfirmations(newest, blockchain[coin]!.blockHeight));
    // Recent payments are counted into the whole record; the basic one below lacks the fields for that.
    const mustLoad =
      isListMissing(before, transactions.transactions) ||
      isTxPending(newest) ||
      !!before.recent?.length ||
      findIncoming(before, accounts).length > 0;
    if (mustLoad || mayHaveMoved || (mayBeReorganized && newest)) {
      await dispatch(loadFirstPage(before));
      dispatch(watchRecentPayments(identity));
      return;
    }

    const basic = await connect.getAccountInfo({ coin, descriptor, details: 'basic' });
    const account = getAccount();
    if (basic.success && account && isAccountOutdated(account, basic.payload)) {
      await dispatch(loadFirstPage(account));
    }
  });
