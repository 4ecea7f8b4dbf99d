import { HDKey } from '@scure/bip32';
import type { Conversation } from '../conversation.ts';

/** The keys of one seed, by path. Nodes are kept, as many paths of one request share their first levels. */
export type Wallet = (path: readonly number[]) => HDKey;

export const openWallet = async (device: Conversation): Promise<Wallet> => {
  const root = HDKey.fromMasterSeed(await device.seed());
  const nodes = new Map<string, HDKey>();
  const wallet: Wallet = (path) => {
    if (path.length === 0) return root;
    const name = path.join('/');
    const node = nodes.get(name) ?? wallet(path.slice(0, -1)).deriveChild(path[path.length - 1]!);
    nodes.set(name, node);
    return node;
  };
  return wallet;
};

export const pathText = (path: readonly number[]): string =>
  ['m', ...path.map((level) => `${level & 0x7fffffff}${level >= 0x80000000 ? "'" : ''}`)].join('/');
