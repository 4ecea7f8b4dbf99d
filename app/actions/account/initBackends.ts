import type { Thunk } from '../Thunk.ts';
import { applyCustomBackends, reconnect } from './backendActions.ts';
import { adoptRecentPayments } from './loadFirstPage.ts';
import { preloadFeeInfo } from './updateFeeInfo.ts';

/** Prepares the backends once the core is up, and ends with "@blockchain/ready". */
export const initBackends = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  // The user's servers first: nothing is to reach the usual ones in their place.
  await dispatch(applyCustomBackends());
  await dispatch(preloadFeeInfo());
  // What was sent just before the last run ended may be in no server's answer yet.
  for (const account of getState().wallet.accounts) dispatch(adoptRecentPayments(account));
  // Remembered wallets are shown at once, however long their servers stay silent.
  for (const symbol of new Set(getState().wallet.accounts.map(({ symbol }) => symbol))) {
    void dispatch(reconnect(symbol));
  }
  dispatch({ type: '@blockchain/ready' });
};
