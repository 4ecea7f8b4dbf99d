import type { Account } from '../../state/wallet/Account.ts';
import type { AccountType, NetworkSymbol } from '../../tables/NETWORKS.ts';
import { reportAnalytics } from '../analytics/analyticsActions.ts';
import { goto } from '../router/goto.ts';
import type { Thunk } from '../Thunk.ts';
import { setCoinFilter, setSearchString } from '../wallet/accountSearchActions.ts';
import { changeCoinVisibility } from '../wallet/walletSettingsActions.ts';
import { changeAccountVisibility } from './accountActions.ts';

/** From anywhere but the wallet, the user stays where they are. */
const openInWallet =
  (symbol: NetworkSymbol, accountIndex: number, accountType: AccountType): Thunk =>
  (dispatch, getState) => {
    if (getState().router.app === 'wallet')
      void dispatch(goto('wallet-index', { symbol, accountIndex, accountType }));
  };

/** Shows the empty account that discovery has kept hidden; discovery then looks for the next one. */
export const addAccount =
  (account: Account, noRedirect = false): Thunk =>
  (dispatch, getState) => {
    const { symbol, index, accountType, path } = account;
    dispatch(changeAccountVisibility(account));
    if (!noRedirect) dispatch(openInWallet(symbol, index, accountType));

    // The menu's search must not hide it.
    dispatch(setSearchString(undefined));
    const { coinFilter } = getState().wallet.accountSearch;
    if (coinFilter && coinFilter !== symbol) dispatch(setCoinFilter(undefined));
    dispatch(reportAnalytics({ type: 'wallet/add-account', payload: { type: accountType, path, symbol } }));
  };

/** Switches a coin on; discovery then looks for its accounts. */
export const addNetwork =
  (symbol: NetworkSymbol, noRedirect = false): Thunk =>
  (dispatch) => {
    dispatch(changeCoinVisibility(symbol, true));
    if (!noRedirect) dispatch(openInWallet(symbol, 0, 'normal'));
  };
