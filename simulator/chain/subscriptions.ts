import type { Frame, Line } from './chain.ts';

/** Who wants to hear of what: one subscription of a kind for each line, answered under its request's id. */
export class Subscriptions<Wish> {
  readonly #lines = new Map<Line, { id: unknown; wish: Wish }>();

  set(line: Line, id: unknown, wish: Wish): Frame {
    this.#lines.set(line, { id, wish });
    return { subscribed: true };
  }

  delete(line: Line): Frame {
    this.#lines.delete(line);
    return { subscribed: false };
  }

  /** Sends each subscriber what `news` makes for its wish: none, one or several notices. */
  tell(news: (wish: Wish) => unknown[]): void {
    for (const [line, { id, wish }] of this.#lines) {
      for (const data of news(wish)) line.send({ id, data });
    }
  }
}
