/** The seeds of a random run, parted by commas in SEEDS. A failed test has its own in its name. */
export const readSeeds = (usual: string): number[] => (process.env.SEEDS ?? usual).split(',').map(Number);

/** The same choices for the same seed. */
export const createRandom = (seed: number) => {
  /** A whole number from 0 on. */
  const random = (below: number) => {
    seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((seed / 2 ** 32) * below);
  };
  return { random, pick: <Item>(items: readonly Item[]): Item => items[random(items.length)]! };
};
