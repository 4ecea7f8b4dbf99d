/** A promise that another place settles. */
export interface Deferred<Value, Data = undefined> {
  data: Data;
  promise: Promise<Value>;
  resolve(value: Value): void;
  reject(error: unknown): void;
}

export function createDeferred<Value>(): Deferred<Value>;
export function createDeferred<Value, Data>(data: Data): Deferred<Value, Data>;
export function createDeferred<Value, Data>(data?: Data): Deferred<Value, Data | undefined> {
  // The object must exist before the promise does, because the executor writes into it.
  const deferred = { data } as Deferred<Value, Data | undefined>;
  deferred.promise = new Promise<Value>((resolve, reject) => {
    // The executor runs at once, so both functions are in place before the object is returned.
    Object.assign(deferred, { resolve, reject });
  });
  return deferred;
}
