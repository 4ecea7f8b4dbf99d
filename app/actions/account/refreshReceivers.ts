import type { Account } from '../../state/wallet/Account.ts';
import { findIncoming } from '../../utils/send/findIncoming.ts';
import type { Thunk } from '../Thunk.ts';
import { refreshAccount } from './refreshAccount.ts';

/** What an account has sent to the user's others counts there: they are looked at again when that changes. */
export const refreshReceivers =
  (sender: Account, before: Account['recent'] = []): Thunk =>
  (dispatch, getState) => {
    const { recent: now = [] } = sender;
    const changed = [
      ...before.filter((payment) => !now.includes(payment)),
      ...now.filter((payment) => !before.includes(payment)),
    ];
    if (!changed.some(({ isLeaving }) => !isLeaving)) return;
    for (const account of getState().wallet.accounts)
      if (findIncoming(account, [{ ...sender, recent: changed }]).length)
        void dispatch(refreshAccount(account));
  };
