/*
 * Turns a server's answer about itself into plain values: the answer as a whole has to be a
 * record, while a field that can't be read becomes an empty text, false or 0.
 */
import { need, readCount, readHeight, readId, readRecord, readText } from '../fields.ts';
import type { ServerInfo, TallymoorServerInfo } from '../records.ts';

export const transformServerInfo = (answer: TallymoorServerInfo): Omit<ServerInfo, 'url'> => {
  const { name, shortcut, testnet, version, decimals, bestHeight, bestHash } = need(readRecord(answer));
  return {
    name: readText(name) ?? '',
    shortcut: readText(shortcut) ?? '',
    testnet: testnet === true,
    version: readText(version) ?? '',
    decimals: readCount(decimals) ?? 0,
    blockHeight: readHeight(bestHeight) ?? 0,
    blockHash: readId(bestHash) ?? '',
  };
};
