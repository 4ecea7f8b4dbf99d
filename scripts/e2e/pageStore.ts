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

/** Counts the records of one of the database's stores, behind every write that has begun. */
export const countStored = (page: Page, store: string) =>
  page.evaluate(
    (name) =>
      new Promise<number>((resolve) => {
        const opening = indexedDB.open('brenik-orvel');
        opening.onsuccess = () => {
          const counting = opening.result.transaction(name).objectStore(name).count();
          counting.onsuccess = () => resolve(counting.result);
          opening.result.close();
        };
      }),
    store,
  );
