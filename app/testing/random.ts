/** The seeds of a random run. More of them: SEEDS=1,2,3 ./test randomWallets */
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
