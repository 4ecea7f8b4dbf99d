import type { Account } from '../../state/wallet/Account.ts';
import { isDerivedAddress } from '../account/isDerivedAddress.ts';

/**
 * Where a provider sends coins back. Nobody looks at it on a screen, so a server's word isn't enough: it is an
 * address that the account's own key confirms.
 */
export const getRefundAddress = (account: Account): string | undefined =>
  account.networkType === 'bitcoin'
    ? account.addresses?.unused.find((own) => isDerivedAddress(account, own))?.address
    : account.descriptor;
