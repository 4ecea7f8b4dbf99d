/*
 * Reads coin, index and account type from an address's hash and accepts them only if the network
 * table has such a row.
 */
import type { AccountParams } from '../../state/RouterState.ts';
import { NETWORKS } from '../../tables/NETWORKS.ts';
import { DEFAULT_ACCOUNT_TYPE } from '../../tables/RENDERER_CONSTANTS.ts';
import { getHashSegments } from './urlParts.ts';

/** The account that a page of the wallet is about. */
export const getAccountParamsFromUrl = (url: string): AccountParams | undefined => {
  const [symbol, index = '', accountType = DEFAULT_ACCOUNT_TYPE] = getHashSegments(url);
  // Rows without an account type stand for the default one, so "#/btc/1" finds the normal row.
  const network = NETWORKS.find(
    (row) => row.symbol === symbol && (row.accountType ?? DEFAULT_ACCOUNT_TYPE) === accountType,
  );
  // A missing index is parsed to NaN as well and ends in undefined.
  const accountIndex = Number.parseInt(index, 10);
  if (!network || Number.isNaN(accountIndex)) return undefined;
  return {
    symbol: network.symbol,
    accountIndex,
    accountType: network.accountType ?? DEFAULT_ACCOUNT_TYPE,
  };
};
