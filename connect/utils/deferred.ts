/** An asynchronous operation with the means to settle it from outside. */
export interface Deferred<Value = unknown, Owner = unknown> {
  id?: string;
  device?: Owner;
  promise: Promise<Value>;
  resolve(value?: Value): void;
  reject(error: unknown): void;
}

const createOperation = <Value>() => {
  let resolve!: (value?: Value) => void;
  let reject!: (error: unknown) => void;
  const promise = new Promise<Value>((resolvePromise, rejectPromise) => {
    resolve = resolvePromise as (value?: Value) => void;
    reject = rejectPromise;
  });
  // The promise may fail before anyone waits for it; whoever waits still hears of it.
  promise.catch(() => {});
  return { promise, resolve, reject };
};

/** A task is started at once: its failure rejects the operation, which it otherwise settles itself. */
export const create = <Value, Owner = unknown>(
  idOrTask?: string | (() => Promise<unknown>),
  device?: Owner,
): Deferred<Value, Owner> => {
  const operation = createOperation<Value>();
  if (typeof idOrTask !== 'function') return { id: idOrTask, device, ...operation };
  (async () => idOrTask())().catch(operation.reject);
  return { id: undefined, device, ...operation };
};

/** As `create`, for a task that starts later, with `run`, and answers for its own failures. */
export const createAsync = <Value>(task: () => Promise<unknown>) => {
  const operation = createOperation<Value>();
  const run = () => {
    void task();
    return operation.promise;
  };
  return { ...operation, run };
};

export const resolveTimeoutPromise = <Value>(ms: number, value: Value) =>
  new Promise<Value>((resolve) => setTimeout(resolve, ms, value));

export const rejectTimeoutPromise = (ms: number, error: unknown) =>
  new Promise<never>((_, reject) => setTimeout(reject, ms, error));
