/** A promise with the means to settle it from outside. */
export interface Defered<Value> {
  promise: Promise<Value>;
  resolve(value: Value): void;
  reject(error: unknown): void;
}

export const create = <Value = void>(): Defered<Value> => {
  const settle = {} as Omit<Defered<Value>, 'promise'>;
  const promise = new Promise<Value>((resolve, reject) => Object.assign(settle, { resolve, reject }));
  // The promise may fail before anyone waits for it.
  promise.catch(() => {});
  return { promise, ...settle };
};
