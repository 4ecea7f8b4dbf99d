/*
 * Measures the application's storage in a real browser page: loading a remembered wallet of 50
 * accounts compared with a plain read of the same rows, and storing one more page beside a short
 * and a long history. The first shows the cost on top of the database itself, the second whether a
 * write gets slower as the history grows. The databases are filled beforehand, and the application
 * that fill leaves in the page's global scope is the one that later pages are added to.
 */
import { serveStoragePage } from '../e2e/serveStoragePage.ts';

/**
 * Takes the middle of an odd number of times: of 15 the one at index 7, of 41 the one at index 20.
 * The list given keeps its order.
 */
const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1]!;

const site = await serveStoragePage();
const page = await site.openPage();

/** Makes a database with a remembered wallet. */
const fill = (name: string, accounts: number, pages: number) =>
  page.evaluate(
    async (size) => {
      // Kept on globalThis because each evaluate call has its own scope; measureNewPage finds it
      // there. The next fill replaces it.
      globalThis.app = kit.createStoredApp(size.name);
      await app.start();
      app.dispatch(kit.toggleRememberDevice(app.openWallet(kit.createAccount().deviceState)));
      for (let index = 0; index < size.accounts; index++) {
        const account = kit.createAccount({ descriptor: `xpub${index}`, index });
        app.dispatch({ type: '@account/create', payload: account });
        for (let number = 1; number <= size.pages; number++) app.addPage(account, number);
      }
      // Waits for the writes, so that a measurement doesn't begin while the database is still
      // being filled.
      await app.settle();
    },
    { name, accounts, pages },
  );

const measureLoad = () =>
  page.evaluate(async () => {
    // A new application on the database that fill made, so its state starts empty and has to come
    // from the stored rows.
    const next = kit.createStoredApp('many');
    const connection = await next.db.getDB();
    const start = performance.now();
    await connection.getAll('txs');
    const read = performance.now();
    await next.start();
    const times = { plain: read - start, load: performance.now() - read };
    connection.close();
    return times;
  });

/** The page is removed again, so that each run finds the same number of rows. */
const measureNewPage = (number: number) =>
  page.evaluate(async (number) => {
    // Has the descriptor of the first account that fill creates, so the page joins that account's
    // history.
    const account = kit.createAccount({ descriptor: 'xpub0' });
    const start = performance.now();
    app.addPage(account, number);
    await app.settle();
    const time = performance.now() - start;
    app.dispatch({ type: '@transaction/remove', account, txs: kit.createPage(account, number) });
    await app.settle();
    return time;
  }, number);

const repeat = async <Result>(count: number, measure: () => Promise<Result>) => {
  const results: Result[] = [];
  // One run after the other: runs at the same time would compete for the database and spoil each
  // other's figures.
  while (results.length < count) results.push(await measure());
  return results;
};

try {
  await fill('many', 50, 8);
  const runs = await repeat(15, measureLoad);
  const [plain, load] = [median(runs.map((run) => run.plain)), median(runs.map((run) => run.load))];
  console.log(
    `loading 10,000 transactions of 50 accounts: ${load.toFixed(0)} ms, ${(load / plain).toFixed(2)} times the plain read of ${plain.toFixed(0)} ms`,
  );

  for (const pages of [1, 400]) {
    await fill(`pages-${pages}`, 1, pages);
    // The page after the last one filled is new to the database: 401 when 400 are stored.
    const time = median(await repeat(41, () => measureNewPage(pages + 1)));
    console.log(`storing a page beside ${pages * 25} transactions: ${time.toFixed(1)} ms`);
  }
} finally {
  await site.stop();
}
