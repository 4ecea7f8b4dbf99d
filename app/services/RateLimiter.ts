/** 0 goes first. */
export type Priority = 0 | 1 | 2;

/** Starts tasks at least `delayMs` apart. It doesn't wait for their end. */
export class RateLimiter {
  /** By their priorities. */
  readonly #waiting: (() => void)[][] = [[], [], []];
  #isResting = false;

  constructor(readonly delayMs: number) {}

  /** Tasks of a lower priority let all others go first. */
  async limit<Result>(task: () => Promise<Result>, priority: Priority = 0): Promise<Result> {
    await new Promise<void>((start) => {
      this.#waiting[priority]!.push(start);
      if (!this.#isResting) this.#startNext();
    });
    // Counted from the real start, which a busy page can delay.
    setTimeout(() => this.#startNext(), this.delayMs);
    return task();
  }

  #startNext() {
    const start = this.#waiting.find((tasks) => tasks.length)?.shift();
    this.#isResting = !!start;
    start?.();
  }
}
