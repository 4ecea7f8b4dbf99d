import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import { findTwins } from '../../utils/account/findAccounts.ts';
import type { Thunk } from '../Thunk.ts';
import { changeRecentPayments } from './accountActions.ts';

/** As if it had never been sent. Only the wallet that has sent it knows the draft. */
export const forgetPayment =
  (identity: Account, payment: RecentPayment): Thunk =>
  (dispatch, getState) => {
    const { accounts, send } = getState().wallet;
    const isSame = ({ tx }: RecentPayment) => tx.txid === payment.tx.txid;
    dispatch(changeRecentPayments(identity, (recent) => recent.filter((other) => !isSame(other))));
    for (const { key, recent } of findTwins(identity, accounts)) {
      const { draft } = (key === identity.key ? payment : recent?.find(isSame)) ?? {};
      if (draft && !send.drafts[key])
        dispatch({ type: '@send/store-draft', key, formState: draft as SendFormValues });
    }
  };
