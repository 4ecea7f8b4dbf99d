/*
 * Indexes an account's addresses for lookup by address, and returns an empty map without an
 * account.
 */
import type { AccountAddress } from '@orvel/connect';
import { useMemo } from 'react';
import type { Account } from '../state/wallet/Account.ts';

export type OwnAddress = Pick<AccountAddress, 'address' | 'path'> & Partial<AccountAddress>;

/** The account's receive addresses with their paths, by address. */
export const useOwnAddressMap = (account?: Account): Record<string, OwnAddress> => {
  const { networkType, descriptor, path } = account ?? {};
  const { unused, used } = account?.addresses ?? {};
  return useMemo(() => {
    if (descriptor === undefined || path === undefined) return {};
    // Outside the `bitcoin` type, the descriptor itself is the one address. `used` comes last, so
    // its entry would win if an address were in both lists.
    const own =
      networkType === 'bitcoin' ? [...(unused ?? []), ...(used ?? [])] : [{ address: descriptor, path }];
    return Object.fromEntries(own.map((entry) => [entry.address, entry]));
  }, [networkType, descriptor, path, unused, used]);
};
