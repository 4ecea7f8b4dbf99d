import type { Account } from '../../state/wallet/Account.ts';
import type { AccountSearchState } from '../../state/wallet/SelectedAccountState.ts';
import { getNetwork } from '../network/getNetwork.ts';

/** Names match in part; keys and addresses only whole, or a few letters would find every account. */
export const matchesAccountSearch = (
  account: Account,
  { coinFilter, searchString = '' }: AccountSearchState,
): boolean => {
  const { symbol, accountType, networkType, descriptor, addresses, metadata } = account;
  if (coinFilter && symbol !== coinFilter) return false;
  const query = searchString.trim().toLowerCase();
  if (symbol.startsWith(query) || accountType.startsWith(query)) return true;

  const names = [getNetwork(symbol)?.name, networkType === 'ripple' ? 'ripple' : '', metadata.accountLabel];
  if (names.some((name) => name?.toLowerCase().includes(query))) return true;

  const { used = [], unused = [], change = [] } = addresses ?? {};
  return [{ address: descriptor }, ...used, ...unused, ...change].some(
    ({ address }) => address.toLowerCase() === query,
  );
};
