import type { Page } from 'playwright';

/** The page hands its store to nobody: it is found among the props of React's tree. */
const FIND_STORE = `(() => {
  const container = document.getElementById('app');
  let fiber = Object.entries(container).find(([key]) => key.startsWith('__reactContainer'))[1].stateNode.current;
  while (!fiber.memoizedProps?.store) fiber = fiber.child;
  return fiber.memoizedProps.store;
})()`;

/** For what no screen shows, such as locks and the log. The selector runs in the page, without its closure. */
export const readStore = <State, Value>(page: Page, select: (state: State) => Value): Promise<Value> =>
  page.evaluate(`(${select})(${FIND_STORE}.getState())`);

export const dispatchInPage = (page: Page, action: object): Promise<void> =>
  page.evaluate(`void ${FIND_STORE}.dispatch(${JSON.stringify(action)})`);

/** Runs a function in the page, without its closure, on a connection of its own to the database. */
export const withDatabase = <Result, Value = undefined>(
  page: Page,
  run: (db: IDBDatabase, value: Value) => Promise<Result>,
  value?: Value,
): Promise<Result> =>
  page.evaluate(`(async () => {
    const buckets = await navigator.storageBuckets.keys();
    const bucket = buckets.length && (await navigator.storageBuckets.open(buckets[0]));
    const db = await new Promise((resolve) => {
      const opening = (bucket || window).indexedDB.open('brenik-orvel');
      opening.onsuccess = () => resolve(opening.result);
    });
    try {
      return await (${run})(db, ${JSON.stringify(value)});
    } finally {
      db.close();
    }
  })()`);

/** Counts the records of one of the database's stores, behind every write that has begun. */
export const countStored = (page: Page, store: string) =>
  withDatabase(
    page,
    (db, name) =>
      new Promise<number>((resolve) => {
        const counting = db.transaction(name).objectStore(name).count();
        counting.onsuccess = () => resolve(counting.result);
      }),
    store,
  );
