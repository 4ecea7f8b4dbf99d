/*
 * Describes the selected account as a union told apart by `status`. Only "loaded" carries an
 * account, and then network, discovery and params are required too. In "loading" and "exception"
 * those three may be absent, and `loader` gives the reason.
 */
import type { NetworkEntry, NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { AccountParams } from '../RouterState.ts';
import type { Account } from './Account.ts';
import type { DiscoveryRecord } from './DiscoveryRecord.ts';

export type AccountNotice =
  | 'account-loading-others'
  | 'backend-disconnected'
  | 'auth-confirm-failed'
  | 'device-unavailable'
  | 'device-disconnected';

interface Choice {
  network?: NetworkEntry;
  discovery?: DiscoveryRecord;
  params?: AccountParams;
  mode?: AccountNotice[];
}

/** The account that the wallet's pages show, or why there is none. */
export type SelectedAccountState =
  | { status: 'none'; account?: undefined }
  | (Choice & {
      status: 'loading';
      loader: 'waiting-for-device' | 'auth' | 'account-loading';
      /**
       * Declared as undefined so that `account` can be read before the status is checked; a value
       * there narrows the state to "loaded".
       */
      account?: undefined;
    })
  | (Choice & {
      status: 'exception';
      loader:
        | 'auth-failed'
        | 'discovery-empty'
        | 'account-not-enabled'
        | 'account-not-loaded'
        | 'discovery-error'
        | 'account-missing'
        | 'account-not-exists';
      account?: undefined;
    })
  | (Required<Omit<Choice, 'mode'>> & {
      status: 'loaded';
      account: Account;
      mode?: AccountNotice[];
      loader?: undefined;
    });

export interface AccountSearchState {
  coinFilter?: NetworkSymbol;
  searchString?: string;
}
