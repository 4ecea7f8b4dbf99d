/*
 * Keeps a list of transactions for each account key, in the order of the backend's pages. Pages
 * can arrive in any order, so a list may have empty places that a later page fills, and code that
 * walks it must expect undefined. Additions go through merge; removals and replacements go through
 * changeList or removeLists. One loading flag and one error serve all accounts.
 */
import type { Account } from '../../state/wallet/Account.ts';
import type { TransactionsState, WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { getAccountKey } from '../../utils/account/accountIdentity.ts';
import { countPending } from '../../utils/transaction/transactionPages.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import { createReducer } from '../createReducer.ts';

/** Whether a transaction comes with what the stored copy has waited for. */
const isUpdate = (stored: WalletTransaction, incoming: WalletTransaction) =>
  (isTxPending(stored) && !isTxPending(incoming)) || (!stored.blockTime && !!incoming.blockTime);

/** Pending rows stand in front, and the places of the backend's pages count from behind them. */
const merge = (
  stored: readonly WalletTransaction[] = [],
  incoming: readonly WalletTransaction[],
  page?: number,
): WalletTransaction[] => {
  // Both slices are copies that keep the empty places, so the splices below leave the old state
  // untouched.
  const pending = stored.slice(0, countPending(stored));
  const confirmed = stored.slice(pending.length);
  const ids = new Set(incoming.map(({ txid }) => txid));
  const copies = new Map<string, WalletTransaction>();
  // Iteration yields undefined for an empty place, hence the test of known.
  for (const known of stored) if (known && ids.has(known.txid)) copies.set(known.txid, known);
  const getRows = (transaction: WalletTransaction) => (isTxPending(transaction) ? pending : confirmed);

  // With 25 rows a page, page 2 begins at (2 - 1) * 25 = 25; on an empty list that leaves places 0
  // to 24 open.
  let nextPlace = ((page ?? 1) - 1) * WALLET_CONSTANTS.TXS_PER_PAGE;
  let nextPending = 0;
  for (const transaction of incoming) {
    const rows = getRows(transaction);
    // Counted even for a transaction that is skipped below, since it takes up a place on its page
    // all the same.
    const placeOnPage = rows === pending ? nextPending++ : nextPlace++;
    // Without a page each new row goes to the front of its part, so the last of several incoming
    // ones ends up first.
    const place = page ? placeOnPage : 0;
    const copy = copies.get(transaction.txid);
    if (copy && !isUpdate(copy, transaction)) continue;
    // Lets a second row with the same txid in incoming meet this one as its copy.
    copies.set(transaction.txid, transaction);

    if (copy) {
      const index = getRows(copy).indexOf(copy);
      if (getRows(copy) === rows) {
        rows[index] = transaction;
        continue;
      }
      // A pending row that is now confirmed leaves the front part and is placed anew among the
      // confirmed ones.
      getRows(copy).splice(index, 1);
    }
    // What stands there has moved on by one in the backend's pages too.
    if (!page || rows[place] || rows === pending) rows.splice(place, 0, transaction);
    else rows[place] = transaction;
  }
  return pending.concat(confirmed);
};

const keyOf = ({ descriptor, symbol, deviceState }: Account) =>
  getAccountKey(descriptor, symbol, deviceState);

/**
 * Returns the same state when the account has no list. The list passed to change belongs to the
 * old state, so change must build a new one.
 */
const changeList = (
  state: TransactionsState,
  key: string,
  change: (list: WalletTransaction[]) => WalletTransaction[],
): TransactionsState => {
  const list = state.transactions[key];
  return list ? { ...state, transactions: { ...state.transactions, [key]: change(list) } } : state;
};

const removeLists = (state: TransactionsState, accounts: Account[]): TransactionsState => {
  const removed = new Set(accounts.map(keyOf));
  const kept = Object.entries(state.transactions).filter(([key]) => !removed.has(key));
  return { ...state, transactions: Object.fromEntries(kept) };
};

const initialState: TransactionsState = { transactions: {}, isLoading: false, error: null };

/**
 * The map calls below skip empty places but keep them, so replacing a transaction or its rates
 * moves no row.
 */
export const transactions = createReducer<TransactionsState>(initialState, {
  '@storage/loaded': (_, { payload }) => payload.wallet.transactions,
  '@account/remove': (state, { payload }) => removeLists(state, payload),
  '@transaction/add': (state, { transactions: incoming, account, page }) => {
    if (!incoming.length) return state;
    const key = keyOf(account);
    const list = merge(state.transactions[key], incoming, page);
    return { ...state, transactions: { ...state.transactions, [key]: list } };
  },
  '@transaction/remove': (state, { account, txs }) => {
    const ids = new Set(txs.map(({ txid }) => txid));
    return changeList(state, keyOf(account), (list) => {
      // A filter would close the holes, and pages that come later would take wrong places.
      const kept = list.slice();
      // Backwards, so that a splice shifts only places that have been checked already.
      for (let i = kept.length; i--; ) if (kept[i] && ids.has(kept[i]!.txid)) kept.splice(i, 1);
      // Cuts empty places off the end; with no transaction left, -1 + 1 = 0 empties the list.
      kept.length = kept.findLastIndex(Boolean) + 1;
      return kept;
    });
  },
  '@transaction/reset': (state, { account }) => removeLists(state, [account]),
  '@transaction/replace': (state, { key, txid, tx }) =>
    changeList(state, key, (list) => list.map((known) => (known?.txid === txid ? tx : known))),
  '@rate/tx-fiat-rate-update': (state, { payload }) => {
    // Grouped by account, so that each list is copied once however many rates arrive. The last
    // update for a txid wins.
    const updates = new Map<string, Map<string, (typeof payload)[number]['updateObject']>>();
    for (const { account, txid, updateObject } of payload) {
      const key = keyOf(account);
      if (!updates.has(key)) updates.set(key, new Map());
      updates.get(key)!.set(txid, updateObject);
    }
    return [...updates].reduce(
      (next, [key, byId]) =>
        changeList(next, key, (list) =>
          list.map((known) => (byId.has(known?.txid) ? { ...known, ...byId.get(known.txid) } : known)),
        ),
      state,
    );
  },
  '@transaction/fetch-init': (state) => ({ ...state, error: null, isLoading: true }),
  '@transaction/fetch-success': (state) => ({ ...state, isLoading: false }),
  '@transaction/fetch-error': (state, { error }) => ({ ...state, error, isLoading: false }),
});
