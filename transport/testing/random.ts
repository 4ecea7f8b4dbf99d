/** Seeded, so that what fails once fails again. */
export const createRandom = (seed: number) => {
  let state = seed;
  const next = () => {
    // `| 0` wraps the sum to 32 bits, so the state stays an exact integer.
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` makes the result unsigned, so the quotient is at least 0 and below 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  const below = (limit: number) => Math.floor(next() * limit);
  return {
    below,
    chance: (probability: number) => next() < probability,
    // An empty list gives undefined, despite the type.
    pick: <Item>(items: readonly Item[]) => items[below(items.length)]!,
    bytes: (length: number) => Uint8Array.from({ length }, () => below(256)),
  };
};

export type Random = ReturnType<typeof createRandom>;
