import type { AccountType, NetworkSymbol } from '../tables/NETWORKS.ts';
import type { AppName, Route } from '../tables/ROUTES.ts';

/** The account that an address names. */
export interface AccountParams {
  symbol: NetworkSymbol;
  accountIndex: number;
  accountType: AccountType;
}

export type RouteParams = AccountParams | { cancelable: true };

export interface RouterState {
  loaded: boolean;
  url: string;
  /** What stands before the first "#". */
  pathname: string;
  hash?: string;
  app: AppName;
  route?: Route;
  params?: RouteParams;
}
