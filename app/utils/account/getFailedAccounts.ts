import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { getNetwork } from '../network/getNetwork.ts';
import { getAccountNetworkFields } from './getAccountNetworkFields.ts';

/** Stand-ins for the accounts that discovery couldn't load. */
export const getFailedAccounts = ({ deviceState, failed }: DiscoveryRecord): Account[] =>
  failed.map(({ index, symbol, accountType }) => {
    const key = `failed:${index}:${symbol}:${accountType}`;
    return {
      failed: true,
      deviceState,
      index,
      symbol,
      accountType,
      path: key,
      descriptor: key,
      key,
      empty: false,
      visible: true,
      balance: '0',
      availableBalance: '0',
      formattedBalance: '0',
      tokens: [],
      history: { total: 0 },
      metadata: { key, fileName: '', aesKey: '', outputLabels: {}, addressLabels: {} },
      ...getAccountNetworkFields({}, getNetwork(symbol)!.networkType),
    };
  });
