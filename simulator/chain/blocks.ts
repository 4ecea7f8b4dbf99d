import { createHash } from 'node:crypto';
import { now, Refusal } from './chain.ts';

export interface Block {
  height: number;
  hash: string;
  time: number;
}

const FIRST_BLOCKS = 100;
const BLOCK_SECONDS = 600;

/** The chain of blocks itself: heights, hashes, times. A replaced block's successor has another hash. */
export class Blocks {
  #blocks: Block[] = [];
  #made = 0;

  constructor(readonly seed: string) {
    const start = now();
    for (let i = FIRST_BLOCKS; i >= 0; i--) this.#add(start - i * BLOCK_SECONDS);
  }

  #add(time: number): Block {
    const hash = createHash('sha256')
      .update(`${this.seed} block ${this.#made++}`)
      .digest('hex');
    const block = { height: this.#blocks.length, hash, time };
    this.#blocks.push(block);
    return block;
  }

  get tip(): Block {
    return this.#blocks.at(-1)!;
  }

  at(height: number): Block {
    const block = this.#blocks[height];
    if (!block) throw new Refusal(`There is no block ${height}: the last one is ${this.tip.height}.`);
    return block;
  }

  add(): Block {
    return this.#add(now());
  }

  remove(count: number): void {
    if (count > this.tip.height) throw new Refusal(`Only ${this.tip.height} blocks can be replaced.`);
    this.#blocks.length -= count;
  }
}
