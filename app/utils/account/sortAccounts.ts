import type { Account } from '../../state/wallet/Account.ts';
import { NETWORKS } from '../../tables/NETWORKS.ts';
import { DEFAULT_ACCOUNT_TYPE } from '../../tables/RENDERER_CONSTANTS.ts';

const getPosition = ({ symbol, accountType }: Account) =>
  NETWORKS.findIndex(
    (network) => network.symbol === symbol && (network.accountType ?? DEFAULT_ACCOUNT_TYPE) === accountType,
  );

/** Sorts in place: by the table of networks, then by index. */
export const sortAccounts = (accounts: Account[]): Account[] =>
  accounts.sort((a, b) => getPosition(a) - getPosition(b) || a.index - b.index);
