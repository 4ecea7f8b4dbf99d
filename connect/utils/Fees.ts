import BigNumber from 'bignumber.js';
import type { CoinInfo } from '../data/index.ts';

export interface FeeLevel {
  /** "high", "normal", "economy", "low" or "custom". */
  label: string;
  /** Base units per byte for bitcoin-like coins, the coin's own unit for others. */
  feePerUnit: string;
  /** Blocks until a transaction is expected in the chain; -1 when not known. */
  blocks: number;
  feeLimit?: string;
}

export interface FeeEstimator {
  /** Gives one record for each block target, in the same order. */
  estimateFee(request: { blocks: number[] }): Promise<{ feePerUnit: string }[]>;
}

const BLOCK_TARGETS: Record<string, Record<string, number>> = {
  btc: { high: 1, normal: 6, economy: 36, low: 144 },
  bch: { high: 1, normal: 5, economy: 10, low: 10 },
  btg: { high: 1, normal: 5, economy: 10, low: 10 },
  dgb: { high: 1, normal: 15, economy: 30, low: 60 },
};

/** Gives NaN for a text that is no number, where the library would throw. */
const Decimal = BigNumber.clone({ STRICT: false });

const WEI_PER_GWEI = 1_000_000_000;

/** Keeps a fee per byte between the coin's limits. */
const bound = (fee: BigNumber.Value, { minFee, maxFee }: CoinInfo.AnyCoinInfo) =>
  BigNumber.min(BigNumber.max(fee, minFee), maxFee).toFixed();

const getDefaultLevels = (coin: CoinInfo.AnyCoinInfo): FeeLevel[] => {
  if (coin.type === 'ethereum') return coin.defaultFees.map((level) => ({ ...level, blocks: -1 }));
  const targets = BLOCK_TARGETS[coin.shortcut.toLowerCase()];
  return Object.entries(coin.defaultFees)
    .sort(([, a], [, b]) => b - a)
    .map(([name, fee]) => {
      const label = name.toLowerCase();
      const feePerUnit = coin.type === 'bitcoin' ? bound(fee, coin) : fee.toString();
      return { label, feePerUnit, blocks: targets?.[label] ?? -1 };
    });
};

/** The targets between the levels' own, closer together where blocks are few. */
const getTargets = (levels: FeeLevel[]): number[] => {
  if (levels.length === 1) return Array.from({ length: 10 }, (_, index) => index + 1);
  const targets = levels.slice(0, 1).map(({ blocks }) => blocks);
  for (const { blocks } of levels.slice(1)) {
    const last = targets.at(-1)!;
    const step = blocks - last <= 30 ? 1 : 6;
    for (let target = last + step; target <= blocks; target += step) targets.push(target);
  }
  return targets;
};

/** Base units per byte from those per 1,000 bytes: at least 1. Nothing for an estimate that no fee can be made of. */
const toFeePerByte = (feePerUnit = ''): string | undefined => {
  const fee = new Decimal(feePerUnit).div(1000);
  if (!fee.isFinite() || !fee.isGreaterThan(0)) return undefined;
  return BigNumber.max(fee.integerValue(BigNumber.ROUND_HALF_UP), 1).toFixed();
};

/** The fee levels of one coin: its defaults, then what its backend estimates. */
export class Fees {
  readonly coinInfo: CoinInfo.AnyCoinInfo;
  levels: FeeLevel[];
  /** Block target to fee, as last estimated. */
  blocks: Record<number, string> = {};
  /** Whether the levels are the backend's estimates, and not the coin's usual fees. */
  isEstimated = false;

  constructor(coinInfo: CoinInfo.AnyCoinInfo) {
    this.coinInfo = coinInfo;
    this.levels = getDefaultLevels(coinInfo);
  }

  async loadMisc(blockchain: FeeEstimator): Promise<FeeLevel[]> {
    const { type, minFee, maxFee } = this.coinInfo;
    // Estimates for Ethereum are in wei, the coin's bounds in GWEI.
    const unit = type === 'ethereum' ? WEI_PER_GWEI : 1;
    try {
      const [estimate] = await blockchain.estimateFee({ blocks: [1] });
      const fee = new Decimal(estimate!.feePerUnit).integerValue(BigNumber.ROUND_DOWN);
      if (!fee.isFinite() || !fee.isGreaterThan(0)) return this.levels;
      // Ethereum's price is often far below the coin's usual least.
      const least = type === 'ethereum' ? fee : BigNumber.max(fee, minFee);
      const bounded = BigNumber.min(least, maxFee * unit);
      Object.assign(this.levels[0]!, estimate, { feePerUnit: bounded.toFixed() });
      this.isEstimated = true;
    } catch {
      // The defaults stand in for what the backend doesn't tell.
    }
    return this.levels;
  }

  async load(blockchain: FeeEstimator): Promise<FeeLevel[]> {
    if (this.coinInfo.type !== 'bitcoin') return this.loadMisc(blockchain);
    const levels = this.levels.filter(({ label }) => label !== 'custom');
    try {
      const targets = getTargets(levels);
      const estimates = await blockchain.estimateFee({ blocks: targets });
      this.blocks = {};
      targets.forEach((target, index) => {
        const fee = toFeePerByte(estimates[index]?.feePerUnit);
        if (fee) this.blocks[target] = bound(fee, this.coinInfo);
      });
      this.isEstimated = Object.keys(this.blocks).length > 0;
      for (const level of levels) {
        const fee = levels.length === 1 ? this.#findLastNew() : this.#findNearest(level.blocks);
        if (fee) Object.assign(level, { feePerUnit: fee, blocks: this.#findTarget(fee) });
      }
    } catch {
      // The defaults stand in for what the backend doesn't tell.
    }
    return this.levels;
  }

  updateCustomFee(feePerUnit: string): void {
    const affordable = this.#getEstimates().find(([, fee]) => new Decimal(fee).lte(feePerUnit));
    this.levels = [
      ...this.levels.filter(({ label }) => label !== 'custom'),
      { label: 'custom', feePerUnit, blocks: affordable?.[0] ?? -1 },
    ];
  }

  /** Target and fee, soonest first. */
  #getEstimates(): [number, string][] {
    return Object.entries(this.blocks)
      .map(([target, fee]): [number, string] => [Number(target), fee])
      .sort(([a], [b]) => a - b);
  }

  #findTarget(fee: string): number {
    return this.#getEstimates().find((estimate) => estimate[1] === fee)![0];
  }

  #findLastNew(): string | undefined {
    return [...new Set(this.#getEstimates().map(([, fee]) => fee))].at(-1);
  }

  #findNearest(target: number): string | undefined {
    const estimates = this.#getEstimates();
    const last = estimates.at(-1)?.[1];
    if (this.blocks[target] || last === undefined) return this.blocks[target];
    if (target >= this.#findTarget(last)) return last;
    return estimates.find(([other]) => other > target)?.[1];
  }
}
