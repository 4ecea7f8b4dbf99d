import type { MessageId } from '@orvel/content';
import type { Account, ReceiveAddress } from '../../state/wallet/Account.ts';

export type SignAddress = Pick<ReceiveAddress, 'path' | 'address'>;

export interface SignAddressGroup {
  title?: MessageId;
  addresses: readonly SignAddress[];
}

/** The addresses that an account can sign with, each once. */
export const getSignAddresses = (
  account: Account,
  revealed: readonly ReceiveAddress[],
): SignAddressGroup[] => {
  if (account.networkType === 'ethereum')
    return [{ addresses: [{ path: account.path, address: account.descriptor }] }];
  if (account.networkType !== 'bitcoin') return [];
  const { used = [], unused = [] } = account.addresses ?? {};
  const fresh = revealed.length ? revealed : unused.slice(0, 1);
  return [
    {
      title: 'TR_ADDRESSES_FRESH',
      addresses: fresh.filter(({ path }) => !used.some((entry) => entry.path === path)),
    },
    { title: 'TR_ADDRESSES_USED', addresses: used.toReversed() },
  ];
};
