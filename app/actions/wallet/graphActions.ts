/*
 * Builds the actions of the balance graphs and decides which accounts need their history loaded.
 * updateGraphData runs the loads side by side between a start and a success action; the days
 * themselves reach the state through loadAccountBalanceHistory. loadMissingHistories picks
 * accounts of one coin and hands them to updateGraphData. Both read the state once, before the
 * first load begins.
 */
import type { Account, AccountIdentity } from '../../state/wallet/Account.ts';
import type { GraphState } from '../../state/wallet/GraphState.ts';
import { isSameAccount } from '../../utils/account/accountIdentity.ts';
import { getTimeZone } from '../../utils/date/dates.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';
import { loadAccountBalanceHistory } from './loadAccountBalanceHistory.ts';

export const setSelectedRange = (
  payload: GraphState['selectedRange'],
): ActionOf<'@graph/set-selected-range'> => ({ type: '@graph/set-selected-range', payload });

export const setSelectedView = (
  payload: GraphState['selectedView'],
): ActionOf<'@graph/set-selected-view'> => ({ type: '@graph/set-selected-view', payload });

/** Loads the balance history of accounts, or of those among them that have none yet. */
export const updateGraphData =
  (accounts: readonly Account[], { newAccountsOnly = false } = {}): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { data } = getState().wallet.graph;
    // An entry that failed or is still loading counts as well, so newAccountsOnly doesn't retry
    // it.
    const chosen = newAccountsOnly
      ? accounts.filter((account) => !data.some((entry) => isSameAccount(entry.account, account)))
      : accounts;
    // With nothing to load, neither the start nor the success action goes out.
    if (!chosen.length) return;
    dispatch({ type: '@graph/aggregated-graph-start' });
    // A load that rejects must not keep the success action below from ending the run.
    await Promise.allSettled(chosen.map((account) => dispatch(loadAccountBalanceHistory(account))));
    await dispatch({ type: '@graph/aggregated-graph-success' });
  };

/**
 * Loads what a coin's backend couldn't give before, and what was summed by the days of another time zone.
 * @param canLoad whether it is worth another attempt
 */
export const loadMissingHistories =
  (symbol: string, canLoad: (account: AccountIdentity) => boolean): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const { accounts, graph } = getState().wallet;
    const timeZone = getTimeZone();
    const isLoaded = (account: Account) =>
      graph.data.some(
        (entry) =>
          isSameAccount(entry.account, account) &&
          (entry.isLoading || (!entry.error && entry.timeZone === timeZone)),
      );
    const missing = accounts.filter(
      (account) =>
        account.symbol === symbol &&
        account.networkType !== 'ripple' &&
        !isLoaded(account) &&
        canLoad(account),
    );
    // Called without newAccountsOnly, which would filter out the accounts whose entry failed or
    // belongs to another time zone.
    return dispatch(updateGraphData(missing));
  };
