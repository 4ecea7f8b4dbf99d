/**
 * Measures ours beside a peer in one run, in turns, so that a busy machine slows both alike,
 * and prints the ratio of the medians: above 1 ours is faster.
 */
export const compare = async (
  name: string,
  ours: () => unknown,
  peer: () => unknown,
  { turns = 25, milliseconds = 20 } = {},
): Promise<number> => {
  const measure = async (task: () => unknown, times: number) => {
    const start = performance.now();
    for (let i = 0; i < times; i++) {
      const result = task();
      if (result instanceof Promise) await result;
    }
    return (performance.now() - start) / times;
  };
  const repeats = async (task: () => unknown) => {
    await measure(task, 3);
    return Math.max(1, Math.round(milliseconds / Math.max(await measure(task, 3), 1e-4)));
  };
  const median = (list: number[]) => list.sort((a, b) => a - b)[list.length >> 1] ?? Number.NaN;

  const [oursTimes, peerTimes] = [await repeats(ours), await repeats(peer)];
  const results: [number[], number[]] = [[], []];
  for (let turn = 0; turn < turns; turn++) {
    results[0].push(await measure(ours, oursTimes));
    results[1].push(await measure(peer, peerTimes));
  }
  const [own, other] = [median(results[0]), median(results[1])];
  const ratio = other / own;
  console.log(
    `${name}: ours ${own.toFixed(3)} ms, peer ${other.toFixed(3)} ms, ${ratio.toFixed(2)} times as fast`,
  );
  return ratio;
};
