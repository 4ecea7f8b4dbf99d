import { createHash } from 'node:crypto';
import type { Store } from '../storage/createStore.ts';

/** A payment at a provider may need a bank's working days. */
const KEPT_FOR = 14 * 24 * 60 * 60 * 1000;

/** An address holds what was traded: the file needs to know it again, not to tell it. */
const digest = (address: string) => createHash('sha256').update(address).digest('hex');

/**
 * The page's addresses to which an opened provider's page may return, each once, also after a restart. Any web site
 * can send the browser to the receiver, and a new page drops open wallets.
 */
export const createExpectedReturns = (
  store: Pick<Store, 'getExpectedReturns' | 'setExpectedReturns'>,
  now: () => number = Date.now,
) => {
  const isCurrent = ([, time]: [string, number]) => Math.abs(now() - time) < KEPT_FOR;
  let expected = new Map(Object.entries(store.getExpectedReturns()));
  const save = () => {
    expected = new Map([...expected].filter(isCurrent));
    try {
      store.setExpectedReturns(Object.fromEntries(expected));
    } catch {
      // In this run they are known all the same.
    }
  };
  return {
    add(address: string): void {
      expected.set(digest(address), now());
      save();
    },
    /** Whether the address was expected; it isn't any more. */
    take(address: string): boolean {
      const time = expected.get(digest(address));
      if (time === undefined) return false;
      expected.delete(digest(address));
      save();
      return isCurrent(['', time]);
    },
  };
};
