import type { AppState } from '../../state/AppState.ts';
import type { Account, AccountIdentity } from '../../state/wallet/Account.ts';
import { isSameAccount } from './accountIdentity.ts';

export const findAccountsByDescriptor = (descriptor: string, accounts: readonly Account[]): Account[] =>
  accounts.filter((account) => account.descriptor === descriptor);

/** An account stands in each wallet of its seed, with itself among them. */
export const findTwins = ({ descriptor, symbol }: AccountIdentity, accounts: readonly Account[]): Account[] =>
  findAccountsByDescriptor(descriptor, accounts).filter((account) => account.symbol === symbol);

/** The accounts of a wallet that are shown. */
export const getDeviceAccounts = (
  deviceState: string | undefined,
  accounts: readonly Account[],
): Account[] =>
  deviceState ? accounts.filter((account) => account.deviceState === deviceState && account.visible) : [];

/** The record of an account as it is now; nothing once the account was removed. */
export const findAccount = (identity: AccountIdentity, accounts: readonly Account[]): Account | undefined =>
  accounts.find((account) => isSameAccount(account, identity));

/** The selected account as it is now: its copy in `selectedAccount` follows only some changes. */
export const selectShownAccount = ({ wallet }: AppState): Account | undefined => {
  const { account } = wallet.selectedAccount;
  return account && (findAccount(account, wallet.accounts) ?? account);
};
