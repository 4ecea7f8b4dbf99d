/*
 * Starts three downloads side by side without awaiting them: stale current rates, stale rates of a
 * week ago, and the missing past rates of this coin's transactions.
 */
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import type { Thunk } from '../Thunk.ts';
import { updateStaleFiatRates } from './currentRates.ts';
import { updateLastWeekFiatRates } from './updateLastWeekFiatRates.ts';
import { updateTxsFiatRates } from './updateTxsFiatRates.ts';

/** Loads the rates that are missing once a coin's backend has connected. */
export const initFiatRates =
  (symbol: string): Thunk =>
  (dispatch, getState) => {
    void dispatch(updateStaleFiatRates());
    void dispatch(updateLastWeekFiatRates());
    const { accounts, transactions } = getState().wallet;
    for (const account of accounts) {
      // The symbol may arrive in capitals, so 'BTC' still finds the 'btc' accounts.
      if (account.symbol !== symbol.toLowerCase()) continue;
      // Passes over gaps in the list and transactions that already have rates.
      const unpriced = getAccountTransactions(transactions.transactions, account).filter(
        (tx) => tx && !tx.rates,
      );
      void dispatch(updateTxsFiatRates(account, unpriced));
    }
  };
