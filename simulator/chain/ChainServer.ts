import { type Chain, type Frame, type Line, Refusal } from './chain.ts';
import { alter, Faults } from './faults.ts';
import { clock, type History } from './History.ts';

/** How a server behaves until it is told otherwise. */
export interface Habits {
  /** Each answer takes so many milliseconds, and says what was true when it was asked. */
  ms?: number;
  /**
   * The server hears of everything so many seconds late, also of payments that it has taken itself: it hands them on at
   * once, and the present chain judges them.
   */
  behind?: number;
  /** The server hears of nothing that happens from now on. */
  stands?: boolean;
  /** The server takes connections and requests, and does nothing. */
  silent?: boolean;
  /** The server ends its connections and takes no others. */
  refuses?: boolean;
  /** Fields that its answers and notices lack, such as "data.transactions.*.hex". */
  omits?: string[];
  /** Ethereum: an account's balance and nonce leave out what waits for a block. */
  countsBlocks?: boolean;
  /** XRP: it keeps only so many ledgers. */
  ledgers?: number;
}

const KINDS: Record<keyof Habits, (value: unknown) => boolean> = {
  ms: (value) => Number(value) >= 0,
  behind: (value) => Number(value) >= 0,
  stands: (value) => typeof value === 'boolean',
  silent: (value) => typeof value === 'boolean',
  refuses: (value) => typeof value === 'boolean',
  omits: (value) => Array.isArray(value) && value.every((field) => typeof field === 'string'),
  countsBlocks: (value) => typeof value === 'boolean',
  ledgers: (value) => Number(value) >= 1,
};

const PUSHES = ['sendTransaction', 'submit'];
/** Asks for notices, or ends them. */
const SUBSCRIPTION = /^(un)?subscribe/;
const NOBODY: Line = { send: () => {} };

/** One of the servers that speak for a coin's chain. */
export class ChainServer {
  readonly faults = new Faults();
  /** Called when its habits have changed. */
  readonly listeners = new Set<() => void>();
  habits: Habits = {};
  readonly #copy: (time: number) => Chain;
  #stoodAt?: number;

  constructor(readonly history: History) {
    this.#copy = history.startCopy();
  }

  get chain(): Chain {
    return this.history.chain;
  }

  behave(habits: Habits): void {
    for (const [name, value] of Object.entries(habits))
      if (!Object.hasOwn(KINDS, name) || !KINDS[name as keyof Habits](value))
        throw new Refusal(`"${name}": ${JSON.stringify(value)} is no habit.`);
    this.#stoodAt = habits.stands ? (this.#stoodAt ?? clock()) : undefined;
    this.habits = habits;
    for (const listener of this.listeners) listener();
  }

  /** The server has heard of what happened until then, in Unix milliseconds. */
  get horizon(): number {
    return this.#stoodAt ?? clock() - (this.habits.behind ?? 0) * 1000;
  }

  answer(request: Frame, line: Line): Frame | Promise<Frame> {
    const method = this.chain.methodOf(request);
    if (PUSHES.includes(method)) return this.history.change((chain) => chain.answer(request, line));
    if (!this.habits.behind && !this.#stoodAt) return this.chain.answer(request, line);
    // Notices come from the present chain; the line holds them back.
    if (SUBSCRIPTION.test(method)) void this.chain.answer(request, line);
    const { countsBlocks, ledgers } = this.habits;
    return this.#copy(this.horizon).answer(request, { ...NOBODY, countsBlocks, ledgers });
  }

  /** What it says, without the fields that it leaves out. */
  trim(frame: Frame): Frame {
    return (this.habits.omits ?? []).reduce((rest, field) => alter(rest, field.split('.'), undefined), frame);
  }
}
