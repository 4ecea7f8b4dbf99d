let told: number | undefined;

/** Unix seconds. */
export const now = (): number => Math.floor((told ?? Date.now()) / 1000);

/** Does something as if it were that time, in milliseconds. */
export function doAt<Result>(time: number, act: () => Result): Result {
  const before = told;
  told = time;
  try {
    return act();
  } finally {
    told = before;
  }
}
