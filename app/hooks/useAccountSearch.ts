import { setCoinFilter, setSearchString } from '../actions/wallet/accountSearchActions.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

/** The filter of the accounts menu. */
export const useAccountSearch = () => ({
  ...useSelector(({ wallet }) => wallet.accountSearch),
  ...useActions({ setCoinFilter, setSearchString }),
});
