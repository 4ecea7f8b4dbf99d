import type { AppState } from '../../state/AppState.ts';
import type { Account, AccountIdentity } from '../../state/wallet/Account.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { isListMissing } from '../../utils/account/isListMissing.ts';
import { findForeign } from '../../utils/transaction/findForeign.ts';
import { findRowsAhead } from '../../utils/transaction/findRowsAhead.ts';
import { countJoined, countPending } from '../../utils/transaction/transactionPages.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import { updateAccountFromInfo } from '../account/accountActions.ts';
import { enqueue } from '../account/enqueue.ts';
import { loadFirstPage } from '../account/loadFirstPage.ts';
import { addTransactions } from '../account/transactionActions.ts';
import type { Thunk } from '../Thunk.ts';

const { TXS_PER_PAGE } = WALLET_CONSTANTS;

/** A full load asks for this many at once. */
const BULK_SIZE = 20 * TXS_PER_PAGE;

/** A repeated request won't help. */
export const INCOMPLETE = 'The server has not sent all transactions';

/** Requests in a row that may bring nothing, because the chain moved under them. */
const MAX_ATTEMPTS = 5;

/** Places among the confirmed transactions, newest first; `end` is not included. */
interface Range {
  start: number;
  end: number;
}

const getConfirmed = ({ wallet }: AppState, account: AccountIdentity) => {
  const list = getAccountTransactions(wallet.transactions.transactions, account);
  return list.slice(countPending(list));
};

/** The first place of the range that the backend could fill. XRP's pages can only be read in turn. */
const findMissing = (state: AppState, account: Account, { start, end }: Range): number | undefined => {
  const confirmed = getConfirmed(state, account);
  if (account.networkType === 'ripple') {
    const joined = countJoined(confirmed, account);
    return account.marker && joined < end ? joined : undefined;
  }
  for (let place = start; place < Math.min(end, account.history.total); place++) {
    if (!confirmed[place]) return place;
  }
  return undefined;
};

/** Reads on from an XRP account's marker, which needn't be the end of a page. */
const loadByMarker =
  (account: Account, pageSize: number): Thunk<Promise<string | undefined>> =>
  async (dispatch, getState, { connect }) => {
    const { symbol: coin, descriptor, marker } = account;
    const response = await connect.getAccountInfo({ coin, descriptor, details: 'txs', pageSize, marker });
    if (!response.success) return response.payload.error;
    const current = findAccount(account, getState().wallet.accounts);
    if (!current) return undefined;

    const foreign = findForeign(response.payload, getConfirmed(getState(), account));
    if (foreign.length) dispatch({ type: '@transaction/remove', account, txs: foreign });
    const confirmed = getConfirmed(getState(), account);
    const joined = confirmed.slice(0, countJoined(confirmed, account));
    const fullPages = Math.floor(joined.length / TXS_PER_PAGE);
    // A first page that has closed a gap leaves the marker in front of rows that are stored.
    const rows = new Map(response.payload.history.transactions?.map((row) => [row.txid, row]));
    for (const { txid } of joined) rows.delete(txid);
    const action = addTransactions([...rows.values()], current, fullPages + 1);
    dispatch({
      ...action,
      transactions: [...joined.slice(fullPages * TXS_PER_PAGE), ...action.transactions],
    });
    // A newer balance is left to the refresh, which would otherwise see no reason to look for its payment.
    const { balance, availableBalance, misc } = current;
    const history = { unconfirmed: 0, ...current.history };
    dispatch(
      updateAccountFromInfo(current, { ...response.payload, balance, availableBalance, misc, history }),
    );
    return undefined;
  };

interface NumberedPage {
  error?: string;
  /** How many of the newest transactions the server has yet to hear of. They stand in front of its pages. */
  lag: number;
  /** Nothing stands in the place, though the server's last page has come. */
  isEnd?: boolean;
}

const loadByNumber =
  (account: Account, place: number, pageSize: number, lag: number): Thunk<Promise<NumberedPage>> =>
  async (dispatch, getState, { connect }) => {
    const { symbol: coin, descriptor } = account;
    const page = Math.floor((place - lag) / pageSize) + 1;
    const request = { coin, descriptor, details: 'txs', page, pageSize, skipUtxo: true } as const;
    const response = await connect.getAccountInfo(request);
    if (!response.success) return { lag, error: response.payload.error };
    const current = findAccount(account, getState().wallet.accounts);
    if (!current) return { lag };

    const info = response.payload;
    const { total: count } = current.history;
    const { blockHeight } = getState().wallet.blockchain[coin]!;
    const ahead = findRowsAhead(account, blockHeight, getConfirmed(getState(), account));
    const missing = count - info.history.total;
    // The backend's places are no longer ours.
    if (missing < 0 || missing > Math.min(place, ahead.length))
      return { lag: 0, error: await dispatch(loadFirstPage(current)) };
    const { index, size, total } = info.page ?? { index: page, size: pageSize, total: undefined };
    if (size !== pageSize) return { lag: missing };
    if (index === page) {
      const firstPage = ((page - 1) * pageSize) / TXS_PER_PAGE + 1;
      // The backend may still list as pending what was replaced since.
      const rows = info.history.transactions?.filter((row) => !isTxPending(row)) ?? [];
      const action = addTransactions(rows, current, firstPage);
      dispatch({ ...action, transactions: [...ahead.slice(0, missing), ...action.transactions] });
    }
    const isMiscounted = count - place < TXS_PER_PAGE && !getConfirmed(getState(), account)[place];
    return { lag: missing, isEnd: missing === lag && index === total && index <= page && isMiscounted };
  };

/** Gives the error that kept a part of the range from loading. */
const loadRange =
  (identity: AccountIdentity, range: Range, size: number): Thunk<Promise<string | undefined>> =>
  async (dispatch, getState) => {
    let previous: number | undefined;
    let attempts = 0;
    let lag = 0;
    for (;;) {
      const account = findAccount(identity, getState().wallet.accounts);
      const place = account && findMissing(getState(), account, range);
      if (!account || place === undefined) return undefined;
      attempts = previous !== undefined && place <= previous ? attempts + 1 : 0;
      if (attempts === MAX_ATTEMPTS) return INCOMPLETE;
      previous = place;

      // A server may refuse large pages.
      const pageSize = attempts ? TXS_PER_PAGE : size;
      const answer: NumberedPage =
        account.networkType === 'ripple'
          ? { lag, error: await dispatch(loadByMarker(account, pageSize)) }
          : await dispatch(loadByNumber(account, place, pageSize, lag));
      if (answer.error !== undefined || answer.isEnd) return answer.error;
      lag = answer.lag;
    }
  };

/** Whether a list without gaps is all that can be known: no server can be asked, and none has told of more. */
const mayBeWhole = ({ wallet }: AppState, identity: AccountIdentity): boolean => {
  const account = findAccount(identity, wallet.accounts);
  if (!account || wallet.blockchain[account.symbol]?.connected) return false;
  const { transactions } = wallet.transactions;
  const pending = countPending(getAccountTransactions(transactions, account));
  return !isListMissing(account, transactions) && pending >= (account.history.unconfirmed ?? 0);
};

/**
 * Loads a page of an account's history unless it is stored; the first page is looked at anew unless it is all
 * there is. With `recursive` all later pages too, and the first in any case; a failure rejects: nobody is to take a
 * part for the whole. Without a server, a whole list that is stored will do.
 */
export const fetchTransactions =
  (
    identity: AccountIdentity,
    page: number,
    perPage: number = TXS_PER_PAGE,
    noLoading = false,
    recursive = false,
  ): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const getAccount = () => findAccount(identity, getState().wallet.accounts);
    const account = getAccount();
    if (!account) return;
    const range = { start: (page - 1) * perPage, end: recursive ? Number.POSITIVE_INFINITY : page * perPage };
    const isStored = findMissing(getState(), account, range) === undefined;
    const { total } = account.history;
    const isWhole =
      total >= 0 && total <= perPage && !isListMissing(account, getState().wallet.transactions.transactions);
    if (isStored && (page > 1 || (isWhole && !recursive))) return;

    if (!noLoading) dispatch({ type: '@transaction/fetch-init' });
    const error = await dispatch(
      enqueue(identity, `${range.start} to ${range.end}`, async () => {
        const current = getAccount();
        const failure = current && page === 1 ? await dispatch(loadFirstPage(current)) : undefined;
        if (failure !== undefined && !(recursive && mayBeWhole(getState(), identity))) return failure;
        return dispatch(loadRange(identity, range, recursive ? BULK_SIZE : TXS_PER_PAGE));
      }),
    );
    if (error === undefined) {
      if (!noLoading) dispatch({ type: '@transaction/fetch-success' });
      return;
    }
    dispatch({ type: '@transaction/fetch-error', error });
    if (recursive) throw new Error(error);
  };
