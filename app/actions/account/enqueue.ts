import type { AccountIdentity } from '../../state/wallet/Account.ts';
import { getAccountKey } from '../../utils/account/accountIdentity.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';

interface Queue {
  last: Promise<unknown>;
  /** The tasks that haven't begun, by their names. */
  waiting: Map<string, Promise<unknown>>;
}

/** By account key. */
const getQueues = perStore(() => new Map<string, Queue>());

/**
 * Runs the backend requests of one account one after the other, so that an older answer never lands on a
 * newer one. A task joins one of the same name that still waits: a burst of blocks costs two refreshes.
 */
export const enqueue =
  <Result>(account: AccountIdentity, name: string, task: Thunk<Promise<Result>>): Thunk<Promise<Result>> =>
  (dispatch, getState) => {
    const queues = getQueues(getState);
    const key = getAccountKey(account.descriptor, account.symbol, account.deviceState);
    const queue = queues.get(key) ?? { last: Promise.resolve(), waiting: new Map() };
    queues.set(key, queue);

    const twin = queue.waiting.get(name);
    if (twin) return twin as Promise<Result>;
    const result = queue.last.then(() => {
      queue.waiting.delete(name);
      return dispatch(task);
    });
    const release = () => {
      if (queue.last === last) queues.delete(key);
    };
    const last = result.then(release, release);
    queue.last = last;
    queue.waiting.set(name, result);
    return result;
  };
