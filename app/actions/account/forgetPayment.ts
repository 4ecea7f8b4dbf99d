import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import { findTwins } from '../../utils/account/findAccounts.ts';
import { isForgotten } from '../../utils/send/isOutstanding.ts';
import type { Thunk } from '../Thunk.ts';
import { updateAccount } from './accountActions.ts';

/**
 * As if it had never been sent. Only the wallet that has sent it knows the draft.
 *
 * @param isLost it has left, and others may still bring it to a block
 */
export const forgetPayment =
  (identity: Account, payment: RecentPayment, isLost?: true): Thunk =>
  (dispatch, getState) => {
    const { accounts, send } = getState().wallet;
    const isSame = ({ tx }: RecentPayment) => tx.txid === payment.tx.txid;
    for (const account of findTwins(identity, accounts)) {
      const { key, recent = [], lost = [] } = account;
      const own = key === identity.key ? payment : recent.find(isSame);
      const kept = lost.filter((other) => !isForgotten(other) && !isSame(other));
      dispatch(
        updateAccount({
          ...account,
          recent: recent.filter((other) => !isSame(other)),
          lost: isLost && own ? [...kept, own] : account.lost,
        }),
      );
      if (own?.draft && !send.drafts[key])
        dispatch({ type: '@send/store-draft', key, formState: own.draft as SendFormValues });
    }
  };
