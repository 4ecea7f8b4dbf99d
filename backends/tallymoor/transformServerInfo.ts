import type { ServerInfo, TallymoorServerInfo } from '../records.ts';

export const transformServerInfo = ({
  name,
  shortcut,
  testnet,
  version,
  decimals,
  bestHeight,
  bestHash,
}: TallymoorServerInfo): Omit<ServerInfo, 'url'> => ({
  name,
  shortcut,
  testnet,
  version,
  decimals,
  blockHeight: bestHeight,
  blockHash: bestHash,
});
