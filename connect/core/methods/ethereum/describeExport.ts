import { CoinInfo, type EthereumCoinInfo } from '../../../data/index.ts';
import { ethereumUtils } from '../../../utils/index.ts';

/** Says what is exported, with the network when there is only one. */
export const describeExport = (
  networks: (EthereumCoinInfo | undefined)[],
  [one, many]: [one: string, many: string],
) => {
  const [network, ...others] = CoinInfo.getUniqueNetworks(networks);
  if (networks.length === 1) return ethereumUtils.getNetworkLabel(`Export #NETWORK ${one}`, network);
  return network && !others.length
    ? ethereumUtils.getNetworkLabel(`Export multiple #NETWORK ${many}`, network)
    : `Export multiple ${many}`;
};
