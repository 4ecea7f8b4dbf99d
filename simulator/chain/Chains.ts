import { type Age, Blocks } from './blocks.ts';
import type { Chain } from './chain.ts';
import { type Coin, coins } from './coins.ts';
import { Faults } from './faults.ts';

export interface Served {
  coin: Coin;
  chain: Chain;
  faults: Faults;
}

const AGES: Record<Coin['kind'], Age> = {
  bitcoin: { height: 912_400, seconds: 600 },
  ethereum: { height: 23_250_000, seconds: 12 },
  ledger: { height: 98_500_000, seconds: 4 },
};

const createChain = async (coin: Coin, blocks: Blocks): Promise<Chain> => {
  // Each kind brings libraries of its own: they are loaded with the first request for such a coin.
  if (coin.kind === 'bitcoin')
    return new (await import('./bitcoin/BitcoinIndexer.ts')).BitcoinIndexer(coin, blocks);
  if (coin.kind === 'ethereum') {
    return new (await import('./ethereum/EthereumIndexer.ts')).EthereumIndexer(coin, blocks);
  }
  return new (await import('./ripple/LedgerServer.ts')).LedgerServer(coin, blocks);
};

/** Every coin's chain. Young ones have 100 blocks; old ones reach back for years and so have room for a past. */
export class Chains {
  readonly #served = new Map<Coin, Promise<Served>>();

  constructor(readonly age: 'young' | 'old' = 'young') {}

  get(shortcut: string): Promise<Served> | undefined {
    const coin = coins.find((other) => other.shortcut.toLowerCase() === shortcut.toLowerCase());
    if (!coin) return undefined;
    if (!this.#served.has(coin)) {
      const blocks = new Blocks(coin.shortcut, this.age === 'old' ? AGES[coin.kind] : undefined);
      this.#served.set(
        coin,
        createChain(coin, blocks).then((chain) => ({ coin, chain, faults: new Faults() })),
      );
    }
    return this.#served.get(coin);
  }
}
