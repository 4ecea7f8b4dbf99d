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

/** What is loaded of one page of an account's list. Pages count from 1. */
export const getTransactionPage = (list: readonly WalletTransaction[], page: number): WalletTransaction[] => {
  const end = countPending(list) + page * TXS_PER_PAGE;
  return list.slice(page > 1 ? end - TXS_PER_PAGE : 0, end).filter(Boolean);
};

/** 1 for an XRP account, whose servers don't count. */
export const getPageCount = ({ history }: Pick<Account, 'history'>): number =>
  Math.max(1, Math.ceil(history.total / TXS_PER_PAGE));
