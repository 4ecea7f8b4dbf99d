import type { AccountInfo } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import { isChanged } from '../isChanged.ts';
import { getAccountNetworkFields } from './getAccountNetworkFields.ts';

/** Whether a backend knows more of an account than we do. */
export const isAccountOutdated = (account: Account, fresh: AccountInfo): boolean => {
  const { total, unconfirmed = 0 } = account.history;
  const { total: freshTotal, unconfirmed: freshUnconfirmed = 0 } = fresh.history;
  if (freshTotal + freshUnconfirmed > total + unconfirmed) return true;
  if (freshTotal > total && freshUnconfirmed < unconfirmed) return true;
  if (freshTotal === 0 && freshUnconfirmed !== 0) return true;

  const { networkType, misc, balance } = account;
  if (networkType === 'ripple' && balance !== fresh.balance) return true;
  return isChanged(misc, getAccountNetworkFields(fresh, networkType).misc);
};
