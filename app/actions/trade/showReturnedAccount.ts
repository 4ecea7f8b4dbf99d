import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import { changeAccountVisibility } from '../account/accountActions.ts';
import type { Thunk } from '../Thunk.ts';

/** A provider's page may lead back to an account that is still empty, which discovery hides after a new start. */
export const showReturnedAccount = (): Thunk => (dispatch, getState) => {
  const { accounts, coinmarket } = getState().wallet;
  const owners = [coinmarket.buy, coinmarket.sell].flatMap(({ isFromRedirect, owner }) =>
    isFromRedirect && owner ? [owner] : [],
  );
  const account =
    owners.length && accounts.find((known) => !known.visible && owners.includes(getAccountMark(known)));
  if (account) dispatch(changeAccountVisibility(account));
};
