import type { MessageId } from '@orvel/content';
import type { Account } from '../../state/wallet/Account.ts';
import type { NetworkEntry } from '../../tables/NETWORKS.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';

export interface NextAccount {
  account: Account;
  /** Why it can't be added. */
  refusal?: MessageId;
}

/**
 * The account of this coin and type that a wallet would get next; none before discovery has found it. Discovery
 * stops at the first empty account, so one behind an empty account would not be found again.
 */
export const getNextAccount = (
  accounts: readonly Account[],
  deviceState: string | undefined,
  { symbol, accountType: type }: NetworkEntry,
): NextAccount | undefined => {
  const accountType = type ?? 'normal';
  const empty = accounts.filter(
    (known) =>
      known.empty &&
      known.deviceState === deviceState &&
      known.symbol === symbol &&
      known.accountType === accountType,
  );
  const account = empty.at(-1);
  if (!account) return undefined;
  if (empty.length > 1 || (account.index === 0 && accountType === 'normal')) {
    return { account, refusal: 'MODAL_ADD_ACCOUNT_PREVIOUS_EMPTY' };
  }
  return account.index < WALLET_CONSTANTS.MAX_ACCOUNTS
    ? { account }
    : { account, refusal: 'MODAL_ADD_ACCOUNT_LIMIT_EXCEEDED' };
};
