import { createSelector } from 'reselect';
import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { AccountType } from '../../tables/NETWORKS.ts';
import { getDiscoveryForDevice } from '../discovery/getDiscovery.ts';
import { getFailedAccounts } from './getFailedAccounts.ts';
import { matchesAccountSearch } from './matchesAccountSearch.ts';
import { sortAccounts } from './sortAccounts.ts';

const TYPES: AccountType[] = ['normal', 'taproot', 'segwit', 'legacy'];

/** Discovery keeps the next free account of each type hidden until the user adds it. */
const isListed = ({ empty, visible, accountType, index }: Account) =>
  !empty || visible || (accountType === 'normal' && index === 0);

/** The selected wallet's accounts that match the search, by account type. A group may be empty. */
export const selectAccountGroups = createSelector(
  [
    getDiscoveryForDevice,
    ({ wallet }: AppState) => wallet.accounts,
    ({ wallet }: AppState) => wallet.accountSearch,
  ],
  (discovery, accounts, search) => {
    const own = discovery
      ? [
          ...accounts.filter(({ deviceState }) => deviceState === discovery.deviceState),
          ...getFailedAccounts(discovery),
        ]
      : [];
    const listed = sortAccounts(own).filter(
      (account) => isListed(account) && matchesAccountSearch(account, search),
    );
    return TYPES.map((type) => ({
      type,
      accounts: listed.filter(({ accountType }) => accountType === type),
    }));
  },
);
