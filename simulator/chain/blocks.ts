import { createHash } from 'node:crypto';
import { now } from '../now.ts';
import { Refusal } from './chain.ts';

export interface Block {
  height: number;
  hash: string;
  time: number;
}

/** How long a chain is when its server starts, and how many seconds lie between those blocks. */
export interface Age {
  height: number;
  seconds: number;
}

/** The chain of blocks itself: heights, hashes, times. A replaced block's successor has another hash. */
export class Blocks {
  readonly #start = now();
  /** Blocks from before the start aren't kept: they follow from their height. */
  readonly #mined = new Map<number, Block>();
  #height: number;
  #made = 0;

  constructor(
    readonly seed: string,
    readonly age: Age = { height: 100, seconds: 600 },
  ) {
    this.#height = age.height;
  }

  #hash(name: string): string {
    return createHash('sha256').update(`${this.seed} ${name}`).digest('hex');
  }

  get height(): number {
    return this.#height;
  }

  get tip(): Block {
    return this.at(this.#height);
  }

  at(height: number): Block {
    if (!Number.isInteger(height) || height < 0 || height > this.#height) {
      throw new Refusal(`There is no block ${height}: the last one is ${this.#height}.`);
    }
    return this.#mined.get(height) ?? { ...this.before(height), hash: this.#hash(`block ${height}`) };
  }

  /** Height and time of a block from before the start. */
  before(height: number): Omit<Block, 'hash'> {
    return { height, time: this.#start - (this.age.height - height) * this.age.seconds };
  }

  /** The height of the last block found by that time, among those from before the start. */
  heightAt(time: number): number {
    const height = this.age.height - Math.max(0, Math.ceil((this.#start - time) / this.age.seconds));
    if (height < 1) throw new Refusal(`The chain is younger than ${new Date(time * 1000).toISOString()}.`);
    return height;
  }

  add(): Block {
    const block = { height: ++this.#height, hash: this.#hash(`new block ${this.#made++}`), time: now() };
    this.#mined.set(block.height, block);
    return block;
  }

  remove(count: number): void {
    if (count > this.#height) throw new Refusal(`Only ${this.#height} blocks can be replaced.`);
    this.#height -= count;
  }
}
