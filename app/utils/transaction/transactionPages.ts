import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { isTxPending } from './txStatus.ts';

const { TXS_PER_PAGE } = WALLET_CONSTANTS;

// Backends count only confirmed transactions into their pages, and put all pending ones in front of the first.

/** The rows at the top of a list that wait for their block. */
export const countPending = (list: readonly WalletTransaction[]): number => {
  const index = list.findIndex((transaction) => !isTxPending(transaction));
  return index < 0 ? list.length : index;
};

/** The ledger in which an XRP account's list is to be read on. */
export const getMarkerLedger = ({ marker }: { marker?: unknown }): number =>
  Number((marker as { ledger?: number } | undefined)?.ledger);

/**
 * How many confirmed rows of an XRP account have no gap between them. Rows from behind the marker stay in the list,
 * since a server without old history may have nothing to put in between.
 */
export const countJoined = (
  confirmed: readonly WalletTransaction[],
  account: { marker?: unknown },
): number => {
  const next = getMarkerLedger(account);
  const gap = confirmed.findIndex(({ blockHeight }) => blockHeight! < next);
  return gap < 0 ? confirmed.length : gap;
};

/** What is loaded of one page of an account's list. Pages count from 1. */
export const getTransactionPage = (list: readonly WalletTransaction[], page: number): WalletTransaction[] => {
  const end = countPending(list) + page * TXS_PER_PAGE;
  return list.slice(page > 1 ? end - TXS_PER_PAGE : 0, end).filter(Boolean);
};

/** 1 for an XRP account, whose servers don't count. */
export const getPageCount = ({ history }: Pick<Account, 'history'>): number =>
  Math.max(1, Math.ceil(history.total / TXS_PER_PAGE));

/** Whether the backend has more than the list, which may also have holes. */
export const hasMoreTransactions = (
  list: readonly WalletTransaction[],
  { networkType, marker, history }: Pick<Account, 'networkType' | 'marker' | 'history'>,
): boolean => (networkType === 'ripple' ? !!marker : list.length - countPending(list) < history.total);

/** A page of a list as it is shown. */
export interface ListPage {
  transactions: WalletTransaction[];
  number: number;
  /** Absent where the server doesn't count. */
  count?: number;
  isLast: boolean;
}

/** A list may shrink under the user: a page beyond its end becomes the last one. */
export const getHistoryPage = (
  list: readonly WalletTransaction[],
  account: Account,
  wanted: number,
): ListPage => {
  if (account.networkType === 'ripple') {
    const isLast =
      !hasMoreTransactions(list, account) && list.length - countPending(list) <= wanted * TXS_PER_PAGE;
    return { transactions: getTransactionPage(list, wanted), number: wanted, isLast };
  }
  const count = getPageCount(account);
  const number = Math.min(wanted, count);
  return { transactions: getTransactionPage(list, number), number, count, isLast: number === count };
};

export const getMatchesPage = (matches: readonly WalletTransaction[], wanted: number): ListPage => {
  const count = Math.max(1, Math.ceil(matches.length / TXS_PER_PAGE));
  const number = Math.min(wanted, count);
  const transactions = matches.slice((number - 1) * TXS_PER_PAGE, number * TXS_PER_PAGE);
  return { transactions, number, count, isLast: number === count };
};
