/*
 * Removes a payment from its sender's recent ones by txid and puts the form that it came from back
 * as the account's draft.
 */
import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { changeRecentPayments } from '../account/accountActions.ts';
import type { Thunk } from '../Thunk.ts';

/** As if it had never been sent. */
export const forgetPayment =
  (sender: Account, { tx, draft }: RecentPayment): Thunk =>
  (dispatch, getState) => {
    dispatch(changeRecentPayments(sender, (recent) => recent.filter((other) => other.tx.txid !== tx.txid)));
    const { accounts, send } = getState().wallet;
    // A draft that was begun since then is kept, and an account that is gone gets none.
    if (draft && findAccount(sender, accounts) && !send.drafts[sender.key])
      dispatch({ type: '@send/store-draft', key: sender.key, formState: draft as SendFormValues });
  };
