import type { AccountInfo } from '@orvel/connect';
import type { AccountNetworkFields } from '../../state/wallet/Account.ts';
import type { NetworkType } from '../../tables/NETWORKS.ts';

/** The fields of an account that depend on its type of network. */
export const getAccountNetworkFields = (
  { misc, marker, page }: Pick<AccountInfo, 'misc' | 'marker' | 'page'>,
  networkType: NetworkType,
): AccountNetworkFields => {
  switch (networkType) {
    case 'ripple':
      return { networkType, misc: { sequence: misc?.sequence ?? 0, reserve: misc?.reserve ?? '0' }, marker };
    case 'ethereum':
      return { networkType, misc: { nonce: misc?.nonce ?? '0' }, page };
    default:
      return { networkType, page };
  }
};
