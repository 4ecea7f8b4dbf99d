import { type Age, Blocks } from './blocks.ts';
import { ChainServer } from './ChainServer.ts';
import type { Chain } from './chain.ts';
import { type Coin, coins } from './coins.ts';
import { History } from './History.ts';

export interface Served {
  coin: Coin;
  server: ChainServer;
}

const AGES: Record<Coin['kind'], Age> = {
  bitcoin: { height: 912_400, seconds: 600 },
  ethereum: { height: 23_250_000, seconds: 12 },
  ledger: { height: 98_500_000, seconds: 4 },
};

const loadChain = async (coin: Coin): Promise<(blocks: Blocks) => Chain> => {
  // Each kind brings libraries of its own: they are loaded with the first request for such a coin.
  if (coin.kind === 'bitcoin') {
    const { BitcoinIndexer } = await import('./bitcoin/BitcoinIndexer.ts');
    return (blocks) => new BitcoinIndexer(coin, blocks);
  }
  if (coin.kind === 'ethereum') {
    const { EthereumIndexer } = await import('./ethereum/EthereumIndexer.ts');
    return (blocks) => new EthereumIndexer(coin, blocks);
  }
  const { LedgerServer } = await import('./ripple/LedgerServer.ts');
  return (blocks) => new LedgerServer(coin, blocks);
};

/** The value for a key, made when it is first asked for. */
const getOrMake = <Key, Value>(map: Map<Key, Value>, key: Key, make: () => Value): Value => {
  if (!map.has(key)) map.set(key, make());
  return map.get(key)!;
};

/** Every coin's chain. Young ones have 100 blocks; old ones reach back for years and so have room for a past. */
export class Chains {
  readonly #histories = new Map<Coin, Promise<History>>();
  readonly #servers = new Map<string, Promise<Served>>();

  constructor(readonly age: 'young' | 'old' = 'young') {}

  /** @param name a coin's shortcut; "btc.2" and the like are more servers of the same chain */
  get(name: string): Promise<Served> | undefined {
    const key = name.toLowerCase();
    const coin = coins.find(({ shortcut }) => shortcut.toLowerCase() === key.replace(/\..*/, ''));
    if (!coin) return undefined;
    const history = getOrMake(this.#histories, coin, async () => {
      const create = await loadChain(coin);
      const age = this.age === 'old' ? AGES[coin.kind] : undefined;
      return new History(() => create(new Blocks(coin.shortcut, age)));
    });
    return getOrMake(this.#servers, key, async () => ({ coin, server: new ChainServer(await history) }));
  }
}
