import type { AccountInfo } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import { isChanged } from '../isChanged.ts';
import { getAccountNetworkFields } from './getAccountNetworkFields.ts';

/** Whether a backend sees an account differently. Counts may also fall: a replaced block drops payments. */
export const isAccountOutdated = (account: Account, fresh: AccountInfo): boolean =>
  account.history.total !== fresh.history.total ||
  (account.history.unconfirmed ?? 0) !== (fresh.history.unconfirmed ?? 0) ||
  account.balance !== fresh.balance ||
  account.availableBalance !== fresh.availableBalance ||
  isChanged(account.misc, getAccountNetworkFields(fresh, account.networkType).misc);
