/**
 * Gives a promise that resolves after `ms` milliseconds, with the value if given.
 */
export function resolveAfter(ms: number): Promise<void>;
export function resolveAfter<T>(ms: number, value: T): Promise<T>;
export function resolveAfter(ms: number, value?: unknown) {
  return new Promise((resolve) => setTimeout(resolve, ms, value));
}
