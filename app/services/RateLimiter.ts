/** Starts tasks at least `delayMs` apart. It doesn't wait for their end. */
export class RateLimiter {
  readonly #urgent: (() => void)[] = [];
  readonly #background: (() => void)[] = [];
  #isResting = false;

  constructor(readonly delayMs: number) {}

  /** A background task lets all others go first. */
  async limit<Result>(task: () => Promise<Result>, { isBackground = false } = {}): Promise<Result> {
    await new Promise<void>((start) => {
      (isBackground ? this.#background : this.#urgent).push(start);
      if (!this.#isResting) this.#startNext();
    });
    // Counted from the real start, which a busy page can delay.
    setTimeout(() => this.#startNext(), this.delayMs);
    return task();
  }

  #startNext() {
    const start = this.#urgent.shift() ?? this.#background.shift();
    this.#isResting = !!start;
    start?.();
  }
}
