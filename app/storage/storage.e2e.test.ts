/*
 * Runs the stored app in real browser pages and checks what a later start finds after the browser
 * was killed or closed, ran short of space or got damaged files. Each test gets its own site,
 * which can open pages again after a kill, so that the next `start` reads what the last run left
 * on disk. Functions given to `evaluate` run inside the page, where `start` leaves `app` as a
 * global for the calls that follow. `readWallet` gives the picture that is compared before and
 * after.
 */
import { readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { serveStoragePage } from '../../scripts/e2e/serveStoragePage.ts';

let site: Awaited<ReturnType<typeof serveStoragePage>>;

beforeEach(async () => {
  site = await serveStoragePage();
});
afterEach(() => site.stop());

const start = async (page?: Page) => {
  page ??= await site.openPage();
  await page.evaluate(() => {
    globalThis.app = kit.createStoredApp('wallets');
    return app.start();
  });
  return page;
};

const rememberWallet = (page: Page, pages: number) =>
  page.evaluate((count) => {
    // The device is remembered before the account and its pages arrive, and `settle` is awaited so
    // that a test can kill the browser right afterwards. A page holds 25 transactions: 40 pages
    // give the 1000 ids, and 200 the 5000, that tests expect.
    const account = kit.createAccount();
    app.dispatch(kit.toggleRememberDevice(app.openWallet(account.deviceState)));
    app.dispatch({ type: '@account/create', payload: account });
    for (let number = 1; number <= count; number++) app.addPage(account, number);
    return app.settle();
  }, pages);

const readWallet = (page: Page) =>
  page.evaluate(() => {
    const { devices, wallet } = app.getState();
    // `Array.from` also visits the holes of pages that aren't loaded, which `flatMap` would drop,
    // so a missing row shows up as an undefined id in its place.
    const ids = Object.values(wallet.transactions.transactions).flatMap((list) =>
      Array.from(list, (tx) => tx?.txid),
    );
    return { devices: devices.length, accounts: wallet.accounts.length, ids };
  });

const readError = (page: Page) => page.evaluate(() => app.getState().orvel.dbError);

test('killed in the middle of rewriting a history, the next start has all of it as it was', async () => {
  const page = await start();
  await rememberWallet(page, 40);
  const before = await readWallet(page);
  expect(before.ids).toHaveLength(1000);

  await page.evaluate(
    () =>
      new Promise<void>((halfway) => {
        // Half of the rows are let through, and the transaction is kept from its end.
        const { put } = IDBObjectStore.prototype;
        let count = 0;
        IDBObjectStore.prototype.put = function (...args) {
          // An IndexedDB transaction commits by itself once no request is pending. Asking for a
          // new count whenever the last one succeeds keeps it open for good. `halfway` runs each
          // time, but only its first call settles the promise.
          const keepOpen = () => {
            this.count().onsuccess = () => {
              halfway();
              keepOpen();
            };
          };
          if (++count === 500) keepOpen();
          // Puts 1 to 500 reach the store. Later ones get an empty object for their request, so
          // the writing code runs on while nothing more is stored.
          return count > 500 ? ({} as IDBRequest) : put.apply(this, args);
        };
        const account = kit.createAccount();
        // Taking page 1 out moves the rows behind it to new places, as a list can't begin above
        // zero, and that brings the 500 puts that `halfway` waits for.
        app.dispatch({ type: '@transaction/remove', account, txs: kit.createPage(account, 1) });
      }),
  );
  await site.kill();

  expect(await readWallet(await start())).toEqual(before);
});

/** Lets the page go on until it calls this method for the given time, and stops it there for good. */
const stopAt = (page: Page, stop: readonly [type: string, method: string, count: number]) =>
  page.evaluate(
    ([type, method, count]) =>
      new Promise<void>((reached) => {
        const prototype = Reflect.get(globalThis, type).prototype;
        const original = prototype[method];
        let calls = 0;
        prototype[method] = function (...args: unknown[]) {
          if (++calls < count) return original.apply(this, args);
          // Without further requests the transaction would commit the rows it has so far, so it is
          // kept busy with counts until the kill.
          if (this instanceof IDBObjectStore) {
            const keepOpen = () => {
              this.count().onsuccess = keepOpen;
            };
            keepOpen();
          }
          reached();
          return new Promise(() => {});
        };
        void kit.createStoredApp('wallets').start();
      }),
    stop,
  );

test.each<[when: string, type: string, method: string, count: number]>([
  ['before the first record', 'IDBFactory', 'open', 2],
  ['in the middle', 'IDBObjectStore', 'put', 500],
  ['when all records are copied', 'IDBFactory', 'open', 3],
  ['when the copy is whole', 'StorageBucketManager', 'delete', 1],
])('what was forgotten leaves the files, and nothing else when that is killed %s', async (_, ...stop) => {
  const page = await start();
  await rememberWallet(page, 40);
  const before = await readWallet(page);
  await page.evaluate(() => {
    const account = kit.createAccount({ deviceState: 'hidden@B:1', descriptor: 'the hidden key' });
    app.dispatch(kit.toggleRememberDevice(app.openWallet(account.deviceState)));
    app.dispatch({ type: '@account/create', payload: account });
    app.addPage(account, 1);
    return app.settle();
  });
  // Shows that the search does find a stored key; without this, the empty result further down
  // would prove nothing.
  expect(site.search('the hidden key')).not.toEqual([]);
  await page.evaluate(() => {
    app.dispatch(kit.forgetDevice(app.findWallet('hidden@B:1')));
    return app.settle();
  });
  await site.kill();

  await stopAt(await site.openPage(), stop);
  await site.kill();
  expect(await readWallet(await start())).toEqual(before);
  await expect.poll(() => [...site.search('the hidden key'), ...site.search('hidden@B')]).toEqual([]);
  await site.kill();
  expect(await readWallet(await start())).toEqual(before);
});

test.each(['before', 'while'])(
  'what a page writes that was opened %s another moves the database is there at the next start',
  async (when) => {
    let page = await start();
    await rememberWallet(page, 1);
    await page.evaluate(() => app.db.addItem('analytics', {}, 'remains'));
    // In the "before" case this page stays open while the mover starts. In the "while" case a new
    // one is started below, once the copying is held.
    if (when === 'while') await page.close();

    const mover = await site.openPage();
    const errors: string[] = [];
    mover.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
    const goOn = await mover.evaluateHandle(async () => {
      let goOn!: () => void;
      const held = new Promise<void>((resolve) => {
        goOn = resolve;
      });
      // The first use of `scheduler.postTask` tells that the copying has begun, and the promise it
      // gets back holds the copying until `goOn` is called.
      const copying = new Promise<void>((begun) => {
        scheduler.postTask = () => {
          begun();
          return held;
        };
      });
      globalThis.app = kit.createStoredApp('wallets');
      await app.start();
      await Promise.race([copying, app.db.renewal]);
      // A function can't be copied out of the page, so `evaluateHandle` returns a handle that a
      // later `evaluate` passes back in.
      return goOn;
    });
    if (when === 'while') page = await start();
    await page.evaluate(() => {
      app.dispatch({ type: '@account/create', payload: kit.createAccount({ descriptor: 'a new one' }) });
      return app.settle();
    });
    await mover.evaluate((resolve) => {
      resolve();
      return app.db.renewal;
    }, goOn);
    expect(errors).toEqual([]);
    await site.close();
    expect(await readWallet(await start())).toMatchObject({ devices: 1, accounts: 2 });
  },
);

test.each([
  ['database', /WebStorage.*leveldb\/CURRENT$/],
  ['list of databases', /WebStorage\/QuotaManager$/],
])('a damaged %s is told until the user goes on, though the browser begins anew', async (_, file) => {
  await rememberWallet(await start(), 1);
  await site.close();
  const files = readdirSync(site.profile, { recursive: true, encoding: 'utf8' });
  const damaged = files.find((name) => file.test(name))!;
  writeFileSync(join(site.profile, damaged), 'damaged'.repeat(1000));
  // Two starts show that telling the error once doesn't use it up: it returns until
  // `startWithoutStorage` is dispatched.
  for (const _ of ['first', 'again']) {
    expect(await readError(await start())).toBe('unreadable');
    await site.close();
  }
  const page = await start();
  await page.evaluate(() => app.dispatch(kit.startWithoutStorage()));
  await rememberWallet(page, 1);
  await site.close();
  expect(await readWallet(await start())).toMatchObject({ devices: 1 });
});

test('a full disk is logged, and the page goes on', async () => {
  const page = await site.openPage();
  const errors: string[] = [];
  const crashes: Error[] = [];
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
  page.on('pageerror', (error) => crashes.push(error));
  const session = await page.context().newCDPSession(page);
  await session.send('Storage.overrideQuotaForOrigin', { origin: site.origin, quotaSize: 300_000 });

  await rememberWallet(await start(page), 200);
  await expect.poll(() => errors.join()).toContain('Storage: Writing failed: QuotaExceededError');
  expect((await readWallet(page)).ids).toHaveLength(5000);
  expect(crashes).toEqual([]);
});

test('a page that stands in the way of a newer one says so and lets go', async () => {
  const [page, newer] = [await start(), await site.openPage()];
  await newer.evaluate(async () => {
    const { factory } = await kit.findPlace('wallets');
    // A higher version opens only when connections to the older one are closed, so `success`
    // already shows that the page let go.
    await new Promise((opened) => factory.open('wallets', 25).addEventListener('success', opened));
  });
  expect(await readError(page)).toBe('blocking');
  expect(await page.evaluate(() => app.db.isAccessible())).toBe(false);
});

test.each([
  [
    'an older one',
    () =>
      new Promise<void>((opened) => {
        const request = indexedDB.open('wallets', 5);
        // The global reference keeps the request and its connection from being garbage collected,
        // which could close the connection and end the blocking.
        Object.assign(globalThis, { request });
        request.onsuccess = () => opened();
      }),
  ],
  [
    'one that hangs',
    () =>
      new Promise<void>((held) => {
        void navigator.locks.request('wallets/place', () => {
          held();
          return new Promise(() => {});
        });
      }),
  ],
])('a page that waits for %s says so', async (_, stand) => {
  const [other, page] = [await site.openPage(), await site.openPage()];
  await other.evaluate(stand);
  await page.clock.install();
  // Not awaited yet, since it ends only after the other page is closed. Each poll meanwhile moves
  // the fake clock on by ten seconds.
  const started = start(page);
  await expect.poll(() => page.clock.runFor(10_000).then(() => readError(page))).toBe('blocked');
  await other.close();
  await started;
  expect(await page.evaluate(() => app.getState().orvel.storageLoaded)).toBe(false);
});
