export function resolveAfter(ms: number): Promise<void>;
export function resolveAfter<T>(ms: number, value: T): Promise<T>;
export function resolveAfter(ms: number, value?: unknown) {
  return new Promise((resolve) => setTimeout(resolve, ms, value));
}

/** Waits for a promise, but no longer than `ms`; then `onTimeout` gives the result, or throws. */
export async function within<Value, Late = undefined>(
  promise: Promise<Value> | undefined,
  ms: number,
  onTimeout?: () => Late,
): Promise<Value | Late | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise((resolve) => (timer = setTimeout(resolve, ms))).then(() => onTimeout?.());
  try {
    return await Promise.race([promise, timeout]);
  } finally {
    clearTimeout(timer);
  }
}

/** Lets the page draw and take input. A timer is the second choice: hidden windows delay it by a second. */
export const yieldToPage = (): Promise<void> =>
  (globalThis as { scheduler?: { yield?(): Promise<void> } }).scheduler?.yield?.() ?? resolveAfter(0);
