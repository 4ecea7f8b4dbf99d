/** A result that somebody else completes, known by an id. */
export interface Deferred<T, Id = number> {
  id: Id;
  promise: Promise<T>;
  resolve: (value: T) => void;
  reject: (error: Error) => void;
}

export const create = <T, Id = number>(id: Id): Deferred<T, Id> => {
  let resolve!: Deferred<T>['resolve'];
  let reject!: Deferred<T>['reject'];
  const promise = new Promise<T>((onValue, onError) => {
    resolve = onValue;
    reject = onError;
  });
  return { id, promise, resolve, reject };
};
