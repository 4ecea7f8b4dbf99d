import { doAt } from '../now.ts';
import type { Chain } from './chain.ts';

/** Unix milliseconds that grow with every reading. */
export const clock = (): number => performance.timeOrigin + performance.now();

/** A chain with all that has happened to it, for servers that are behind. */
export class History {
  readonly #start = clock();
  readonly #acts: { time: number; act: (chain: Chain) => unknown }[] = [];
  /** As it is now. Only `change` may change it. */
  readonly chain: Chain;

  constructor(readonly create: () => Chain) {
    this.chain = doAt(this.#start, create);
  }

  change<Result>(act: (chain: Chain) => Result): Result {
    const time = clock();
    this.#acts.push({ time, act });
    return doAt(time, () => act(this.chain));
  }

  /** Gives the chain as it was at a time. It is made anew when the times go back. */
  startCopy(): (time: number) => Chain {
    let chain: Chain | undefined;
    let done = 0;
    return (time) => {
      if (!chain || (done > 0 && this.#acts[done - 1]!.time > time)) {
        chain = doAt(this.#start, this.create);
        done = 0;
      }
      for (let next = this.#acts[done]; next && next.time <= time; next = this.#acts[++done]) {
        const { act } = next;
        try {
          doAt(next.time, () => act(chain!));
        } catch {
          // The act was refused then, too.
        }
      }
      return chain;
    };
  }
}
